/** How this install shows in the account's list of devices. */
export const thisDeviceLabel = () => 'Android phone';
export const thisDevicePlatform = () => 'android';
