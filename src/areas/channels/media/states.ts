/*
 * Ties each media state's parameters to the component that is loaded when the state is entered.
 */
import { state } from '../../../shell/states'

export const mediaStates = {
  imagechannel: state<{ ID: string; Name: string; Type: string; LabelName: string; ChannelIdv: string }>(
    () => import('./imagechannel.vue'),
  ),
  imagefull: state<{
    comcustId: string
    CommcustName: string
    /** The picture that was tapped; `Index` tells where the view begins */
    ID: string
    Type: string
    /**
     * Text by its type, though the picture list passes a number; the full view turns it into a
     * number and falls back to 0.
     */
    Index: string
    LabelName: string
    ChannelId: string
  }>(() => import('./fullpicture.vue')),
  sevicechannel: state<{ ID: string; Name: string; Type: string; Labelname: string; ObjId: string }>(
    () => import('./videochannel.vue'),
  ),
  sevicechannelvimeo: state<{ URL?: string; NAME?: string }>(() => import('./video.vue')),
  textpublicchannel: state<{ ID: string; Name: string; Text?: string }>(() => import('./textchannel.vue')),
}
