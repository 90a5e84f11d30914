import type { VoterFormField } from '../../../services/voterinfoservice'

/** The fields that every voter's form has. The labels are stored with the answers, so their blanks must stay. */
export const personalFields: VoterFormField[] = [
  { type: 'text', name: 'firstname', label: 'First Name', required: true },
  { type: 'text', name: 'middilename', label: 'Middle Name' },
  { type: 'text', name: 'lastname', label: 'Last Name', required: true },
  { type: 'text', name: 'aliasname', label: 'Alias Name ' },
  { type: 'number', name: 'mobilenumber', label: 'Mobile Number', required: true },
  { type: 'date', name: 'date', label: 'Date of Birth ', required: true, placeholder: 'DD/MM/YY' },
  { type: 'radio', name: 'gender', label: 'Gender', required: true, options: [{ name: 'Male' }, { name: 'Female' }] },
  { type: 'email', name: 'emailaddress', label: 'Email Address' },
  { type: 'gps', name: 'GPS', label: 'House GPS Location', required: true },
]

/**
 * Whether a field is answered: a group of boxes by one that is ticked, a position always, as 0 and 0 mean "none taken".
 */
export function answered({ value }: VoterFormField) {
  if (Array.isArray(value)) return true
  if (value && typeof value === 'object') return Object.values(value).some(Boolean)
  return value != null && String(value).trim() !== ''
}

/** An answer as it is stored; unanswered fields have no value. */
export const entryOf = (field: VoterFormField) => ({
  name: field.name,
  label: field.label,
  value: answered(field) ? field.value : undefined,
  age: field.age,
  Othervalue: field.Othervalue || undefined,
})

/** Fields with the stored answers filled in by name; of several answers the last one counts. */
export const filled = (fields: VoterFormField[], answers: Partial<VoterFormField>[] = []): VoterFormField[] =>
  fields.map((field) => {
    const { value, age, Othervalue } = answers.findLast(({ name }) => name === field.name) ?? {}
    return {
      ...field,
      label: field.label ?? '',
      value: value ?? (field.type === 'gps' ? [0, 0] : undefined),
      age,
      Othervalue,
    }
  })
