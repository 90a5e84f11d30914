/*
 * Loads one text channel by its id and works out which of its texts to show.
 */
import { computed, reactive } from 'vue'
import { customerservice } from '../../../services/customerservice'
import { context } from '../../../shell/context'
import { paramsOf } from '../../../shell/go'
import { loaded } from '../../../shell/screen'
import { announce } from './announce'

/** A page of text that a company publishes. */
export function textchannel() {
  const { ID = '', Name = '' } = paramsOf('textpublicchannel')
  // The company's name comes from the context, since the state's parameters carry only the
  // channel's.
  const { CouumcstName = '' } = context
  announce(CouumcstName, Name, `${Name}-${CouumcstName}- Channel`)
  const { data, ...page } = loaded(() => customerservice.GETPublichChanneldata(ID))
  // Only a missing `text` gives way to `informationText`; an empty one stays.
  return reactive({
    ...page,
    channel: data,
    text: computed(() => data.value?.text ?? (data.value?.type === 'FunctionalText' && data.value.informationText)),
  })
}
