import { backTo } from '../../../shell/back'
import type { Received } from '../../../shell/states'

declare module '../../../shell/preferences' {
  interface Preferences {
    /** The full view of an image channel: "entered", then "exit" once left */
    ImageChannelFullPage: string
    ImageChannelFullviewCommcustID: string
    ImageChannelFullviewComcustName: string
    ImageChannelFullviewType: string
    ImageChannelFullviewLabelName: string
    ImageChannelFullviewchannelId: string
  }
}

/** The marks that lead back to a channel's pictures; without a channel they are empty. */
export const wayBackTo = ({
  comcustId = '',
  CommcustName = '',
  Type = '',
  LabelName = '',
  ChannelId = '',
}: Received<'imagefull'>) => ({
  ImageChannelFullviewCommcustID: comcustId,
  ImageChannelFullviewComcustName: CommcustName,
  ImageChannelFullviewType: Type,
  ImageChannelFullviewLabelName: LabelName,
  ImageChannelFullviewchannelId: ChannelId,
})

export const backToImageChannel = backTo(
  'imagechannel',
  { ID: 'ImageChannelFullviewCommcustID', ChannelIdv: 'ImageChannelFullviewchannelId' },
  {
    Name: 'ImageChannelFullviewComcustName',
    Type: 'ImageChannelFullviewType',
    LabelName: 'ImageChannelFullviewLabelName',
  },
)
