/*
 * Loads a channel's pictures sorted by position and opens the tapped one in the full view. The
 * sorted list travels along in the context, so the full view need not fetch it again.
 */
import { reactive } from 'vue'
import { orderObjectBy } from '../../../rules/lists'
import type { ImageChannelItem } from '../../../services/customer/company'
import { customerservice } from '../../../services/customerservice'
import { go, paramsOf } from '../../../shell/go'
import { loaded } from '../../../shell/screen'
import { write } from '../../../shell/write'
import { announce } from './announce'
import { wayBackTo } from './wayback'

/** The pictures of one of a company's channels. */
export function imagechannel() {
  const { ID = '', Name, Type, LabelName, ChannelIdv = '' } = paramsOf('imagechannel')
  const { data, ...list } = loaded(async () =>
    orderObjectBy(await customerservice.getAllCustomerIndividualImageChannelData(ChannelIdv, ID), 'position'),
  )

  // `place` counts in the sorted list, which is the same one that is handed over, so the two must
  // stay in step.
  const ShowFullview = ({ id, channelId }: ImageChannelItem, place: number) =>
    go(
      'imagefull',
      { comcustId: ID, CommcustName: Name, ID: id, Type, Index: place, LabelName, ChannelId: channelId },
      { context: { IMAGECHANNEL: data.value } },
    )

  announce(Name, LabelName)
  // An empty argument clears all the marks that lead back to a full view.
  write({ preferences: { ...wayBackTo({}), ImageChannelFullview: '', IndivudualCommcustId: ID } })
  return reactive({ ...list, pictures: data, ShowFullview })
}
