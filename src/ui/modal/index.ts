export { installSecureAlert, showSecureAlert } from './alerts';
export { offerBarTouches } from './coveredBar';
export { FadingLayer, RisingView } from './entrance';
export { SecureModal, SecureModalHost, useLayersWait } from './layers';
export { ModalCard } from './ModalCard';
export { SecureAlertHost } from './SecureAlertHost';
