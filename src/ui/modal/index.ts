export { installSecureAlert, showSecureAlert } from './alerts';
export { RisingView } from './entrance';
export { SecureModal, SecureModalHost, useLayersWait } from './layers';
export { ModalCard } from './ModalCard';
export { SecureAlertHost } from './SecureAlertHost';
