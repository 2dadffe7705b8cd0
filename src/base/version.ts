/** This build. The release record of the back end is compared with the code, and the Android project carries both. */
export const APP_VERSION = '5.9';
export const APP_VERSION_CODE = 413;
