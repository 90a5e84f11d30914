/*
 * Defines the questionnaires of the voter channels and makes up the records already filed under
 * some of them. Those records are reached through votersOf: the first call for a questionnaire
 * builds them and stores them in town.voters, and later calls return the same list. Questionnaires
 * and records are tied together by the questionnaire's id, and each answer repeats the name and
 * label of its question.
 */
import type { StoredVoterRecord, VoterQuestionnaire } from '../../src/services/voterinfoservice.ts'
import { inSeconds, type Town } from './town.ts'

/** What every voter must be asked. */
export const personalFields = ['firstname', 'lastname', 'mobilenumber', 'date', 'gender', 'GPS']

const choice = (...names: string[]) => names.map((name) => ({ name }))

/** The questionnaires of a company's channel for voters, by the channel's id. */
export const questionnaires: Record<string, VoterQuestionnaire[]> = {
  k41voters: [
    {
      id: 5,
      questionaryName: 'Door to door',
      questionData: [
        {
          type: 'radio',
          name: 'registered',
          label: 'Are you registered?',
          required: true,
          options: choice('Yes', 'No'),
        },
        {
          type: 'checkbox',
          name: 'concerns',
          label: 'What matters to you?',
          required: true,
          options: choice('Roads', 'Schools', 'Health', 'Other'),
        },
        {
          type: 'select',
          name: 'language',
          label: 'Which language do you speak at home?',
          options: choice('English', 'Creole', 'Spanish', 'Other'),
        },
        { type: 'number', name: 'household', label: 'How many people live here?', placeholder: 'With children' },
        { type: 'text', name: 'wish', label: 'What should change first?' },
        { type: 'date', name: 'moved', label: 'When did you move in?' },
        { type: 'email', name: 'news', label: 'Where may we send news?' },
        { type: 'gps', name: 'station', label: 'Where is your polling station?' },
      ],
    },
    {
      id: 15,
      questionaryName: 'Voters of New Providence',
      questionData: [
        { type: 'radio', name: 'moves', label: 'Will you vote in this district?', options: choice('Yes', 'No') },
      ],
    },
  ],
  k39voters: [
    {
      id: 16,
      questionaryName: 'Change of address',
      questionData: [{ type: 'text', name: 'former', label: 'Where did you live before?', required: true }],
    },
  ],
}

/**
 * Nineteen last names, taken in steps of seven, against eleven first names: no full name comes
 * back before 209 places. Other lengths can make names repeat sooner.
 */
const lastNames = ['Albury', 'Bethel', 'Curry', 'Deveaux', 'Farrington', 'Gibson', 'Higgs', 'Ingraham', 'Johnson']
lastNames.push('Knowles', 'Lightbourne', 'Moxey', 'Nairn', 'Outten', 'Pinder', 'Rolle', 'Sands', 'Thompson', 'Wells')
const firstNames = ['Anthea', 'Bradley', 'Cleo', 'Dwight', 'Edna', 'Felix', 'Gia', 'Harold', 'Ismae', 'Jamal', 'Keisha']

/** Somebody who was filed before the demo began. */
const voter = (place: number, questionaryId: number, Global: StoredVoterRecord['submitForm'][0]['Global']) => {
  // Each entry is a label and a value. Place 1 gives Bradley Ingraham with the number 2425560001,
  // place 3 Dwight Curry with the text 242-556-0003, so readers must cope with both forms.
  const personal = {
    firstname: ['First Name', firstNames[place % firstNames.length]],
    lastname: ['Last Name', lastNames[(place * 7) % lastNames.length]],
    // as they were once typed, and as a number
    mobilenumber: ['Mobile Number', place % 3 ? 2_425_560_000 + place : `242-556-${String(place).padStart(4, '0')}`],
    date: ['Date of Birth ', '5/3/1980'],
    gender: ['Gender', place % 2 ? 'Male' : 'Female'],
    GPS: ['House GPS Location', [25.05 + (place % 50) / 2000, -77.35]],
  }
  // The id joins questionnaire and place, as in v5x1, which keeps these records apart. Each place
  // lies one hour further back, counted from the moment the record is built.
  return {
    id: `v${questionaryId}x${place}`,
    designatedEndUserId: 'u42',
    designatedEndUserName: 'Odette Strachan',
    createdDtTime: inSeconds(-place * 3600),
    commCustId: 'k41',
    questionaryId,
    privateChannelId: 'k41voters',
    submitForm: [
      {
        Personal: Object.entries(personal).map(([name, [label, value]]) => ({
          name,
          label: label as string,
          value,
          ...(name === 'date' && { age: 46 }),
        })),
        Global,
      },
    ],
  } satisfies StoredVoterRecord
}

/**
 * Functions, so that the 3000 records of questionnaire 15 are built only when they are needed. A
 * questionnaire without an entry, such as 16, starts empty.
 */
const earlier: Record<string, () => StoredVoterRecord[]> = {
  // Ticked options are the keys set to true, and the text for Other stands beside the value.
  5: () =>
    [1, 2, 3].map((place) =>
      voter(place, 5, [
        { name: 'registered', label: 'Are you registered?', value: 'Yes' },
        {
          name: 'concerns',
          label: 'What matters to you?',
          value: { Roads: true, Other: true },
          Othervalue: 'Street lights',
        },
      ]),
    ),
  15: () =>
    Array.from({ length: 3000 }, (_, place) =>
      voter(place, 15, [{ name: 'moves', label: 'Will you vote in this district?', value: 'Yes' }]),
    ),
}

/** The voters of a questionnaire, in the order in which they were filed; drawn up at the first look. */
export function votersOf(town: Town, questionaryId: string | number) {
  const key = String(questionaryId)
  // Asks whether the key is there, not whether the list has content, so an empty list is kept too.
  // The key is text, so 5 and '5' share one list.
  if (!town.voters.has(key)) town.voters.set(key, earlier[key]?.() ?? [])
  // This is the stored list itself, not a copy: what a caller adds to it is there at the next
  // look.
  return town.voters.get(key)!
}
