import type { Received } from '../../../shell/states'

/** What leads back to a channel's pictures from further on; without a channel nothing does. */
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
