export { installSecureAlert, showSecureAlert } from './alerts';
export { offerBarTouches } from './coveredBar';
export { Dialog } from './Dialog';
export { FadingLayer, RisingView } from './entrance';
export { SecureModal, SecureModalHost, useLayersWait } from './layers';
export { ModalCard } from './ModalCard';
export { OverPage, PageLayers } from './OverPage';
export { SecureAlertHost } from './SecureAlertHost';
