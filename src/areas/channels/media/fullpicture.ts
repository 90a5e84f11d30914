/*
 * Shows a channel's pictures as slides and keeps the place among them. The pictures come from the
 * list that the channel's screen put into the context, or else from the service, and are then
 * sorted and turned into slides. The marks of the way back are written as the view opens, so that
 * a company page opened from a slide can lead here again.
 */
import { computed, reactive } from 'vue'
import { sameId } from '../../../rules/ids'
import { orderObjectBy } from '../../../rules/lists'
import type { ImageChannelItem } from '../../../services/customer/company'
import { customerservice } from '../../../services/customerservice'
import { companyPageOf } from '../../../shell/companypages'
import { context } from '../../../shell/context'
import { go, goBackTo, kept, paramsOf, setTitle } from '../../../shell/go'
import { locateOnce, whereDeviceIs } from '../../../shell/position'
import { preferences } from '../../../shell/preferences'
import { loaded } from '../../../shell/screen'
import { write } from '../../../shell/write'
import { channelTitle } from './announce'
import { wayBackTo } from './wayback'

/** The company whose page a picture's button opens: the channel's own or another one. */
const companyOf = (picture: ImageChannelItem) =>
  ({
    apppage: { id: picture.commCustId, name: picture.commCustName, isOther: false },
    otherapppage: { id: picture.paCommCustId, name: picture.paCommCustName, isOther: true },
  })[picture.appPageLinkType ?? '']

/**
 * Without an `imageLink` a slide has no link, and with an `appPageLinkType` other than the two
 * known ones it has no company.
 */
const slideOf = (picture: ImageChannelItem) => ({
  picture: picture.channelImage.filePath,
  link: picture.imageLink ? { type: picture.linktype, value: picture.imageLink } : undefined,
  company: companyOf(picture),
})

/** The pictures of a channel one at a time, from the one that was tapped or that a link names. */
export function fullpicture() {
  const params = paramsOf('imagefull')
  const { comcustId = '', CommcustName = '', Type = '', Index, LabelName = '', ChannelId = '' } = params
  const page = companyPageOf('CouponsCustPageCommcustDetails') ?? 'advancecustomerdetails'
  const position = whereDeviceIs()
  const handed = context.IMAGECHANNEL
  // An `Index` that is missing or no number begins at the first picture.
  const view = kept('view', () => ({ place: Number(Index) || 0 }))

  const { data, ...list } = loaded(async () => {
    // The list handed over saves a request, but its first picture must belong to this channel; a
    // list left from another channel is passed over.
    const pictures = sameId(handed?.[0]?.channelId, ChannelId)
      ? handed!
      : await customerservice.getAllCustomerIndividualImageChannelData(ChannelId, comcustId)
    // The place is held within the list: 7 of 5 pictures becomes 4, and an empty list gives 0
    // rather than -1.
    view.place = Math.max(0, Math.min(view.place, pictures.length - 1))
    return orderObjectBy(pictures, 'position').map(slideOf)
  })

  /** From another company's page the way back leads to these pictures. */
  const goToAppPage = ({ company }: ReturnType<typeof slideOf>) =>
    go(
      page,
      { ID: company?.id },
      company?.isOther
        ? { preferences: { ImagechannelsInnerOtherComcustId: 'entered', ...wayBackTo(params) } }
        : undefined,
    )

  function Cancel() {
    write({ preferences: { ImageChannelFullview: '', ImageChannelFullPage: 'exit' } })
    // The channel's id changes its name on the way: `ChannelId` here is `ChannelIdv` there.
    goBackTo('imagechannel', { ID: comcustId, ChannelIdv: ChannelId }, { Name: CommcustName, Type, LabelName })
  }

  setTitle(channelTitle(CommcustName, LabelName))
  write({ preferences: wayBackTo(params) })
  // Closing empties `ImageChannelFullview`, so this holds only if it was set to "entered" before
  // the view opened.
  if (preferences.ImageChannelFullview === 'entered') preferences.IndivudualAllCoupon = 'commcust'
  void locateOnce({ enableHighAccuracy: true })
  return reactive({
    ...list,
    slides: data,
    view,
    none: computed(() => data.value?.length === 0 && 'No data currently available.'),
    /** Maps show where the device was as the view opened */
    host: { position },
    openCompany: goToAppPage,
    close: Cancel,
  })
}
