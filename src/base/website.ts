export const websiteUrl = process.env.EXPO_PUBLIC_WEBSITE_URL || 'https://kestrava.example';

/** What a share link begins with, up to the "#" before the code. The Android project is told to open such links. */
export const shareLinkBase = process.env.EXPO_PUBLIC_SHARE_LINK_BASE || `${websiteUrl}/messages/add`;
