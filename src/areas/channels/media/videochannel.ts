/*
 * Loads a channel's videos and hands them on grouped by host.
 */
import { reactive } from 'vue'
import { customerservice } from '../../../services/customerservice'
import { paramsOf } from '../../../shell/go'
import { loaded } from '../../../shell/screen'
import { announce } from './announce'

/** The videos of one of a company's channels: YouTube's first, then Vimeo's. */
export function videochannel() {
  const { ID = '', Name, Labelname, ObjId = '' } = paramsOf('sevicechannel')
  announce(Name, Labelname)
  const { data, ...list } = loaded(async () => {
    const videos = await customerservice.getAllCustomerserviceChannelDataWithchannel(ObjId, ID)
    // Hosts are matched as part of the type in any case, so "YouTube" counts for "youtube". Videos
    // whose type names neither host are left out.
    return ['youtube', 'vimeo'].flatMap((host) => videos.filter(({ type }) => type?.toLowerCase().includes(host)))
  })
  return reactive({ ...list, videos: data })
}
