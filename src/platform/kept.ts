/**
 * Everything that the app itself keeps, and whose it is; for web sites see `leftovers.ts`. A value without a row cannot
 * be written. What is found without one is a library's, and stays.
 *
 * - `phone`: stays.
 * - `session`: goes when the session ends, however it ends.
 * - `account`: goes once this phone has learnt that the account is deleted (`markDeletion` in `sweep.ts`).
 * - `messages`: goes then, too, or when the account's messages are wiped.
 * - `moment`: goes at each start, and when the session ends.
 */
export type Owner = 'phone' | 'session' | 'account' | 'messages' | 'moment';

/**
 * `{id}` stands for a user's id, `{hash}` for what `hashOfId` (`sweep.ts`) makes of it, `*` for any text. The first row
 * that fits a name counts.
 */
export type Rows = Readonly<Record<string, Owner>>;

/** The key-value store. */
export const VALUES = {
  // Language and look.
  kestrava_language: 'phone',
  'lang.picked': 'phone',
  kestrava_mode: 'phone',
  kestrava_background: 'phone',
  kestrava_theme: 'phone',
  kestrava_launcher_view_mode: 'phone',
  // Accepted, or put away for good. When a session ends, `DisclaimerProvider` deletes what the disclaimer has here.
  'kestrava_welcome_*': 'phone',
  kestrava_disclaimer_acceptance: 'phone',
  'notif.optin.dismissed.v1': 'phone',
  'ovelo.dismissedPosts.v1': 'phone',
  // The guide.
  'guide.guideLang': 'phone',
  'guide.tourLang': 'phone',
  'guide.html:*': 'phone',
  // The installation.
  caveo_biometric_lock_enabled: 'phone',
  presenceDeviceId: 'phone',
  kestrava_push_token_stale: 'phone',
  kestrava_launch_push: 'phone',
  signup_v2_token: 'phone',
  // The messenger's switches, and what it does only once.
  readReceipts: 'phone',
  typingIndicator: 'phone',
  screenshotProtection: 'phone',
  theme: 'phone',
  groupsEnabled: 'phone',
  callForceRelay: 'phone',
  rrDefaultInit: 'phone',
  secPurgedV2: 'phone',
  markersPurgedV1: 'phone',
  phoneNoticeSettled: 'phone',
  messagesKey: 'phone',
  // Marks of erasures that are not complete.
  'wipeUnfinished.{id}': 'phone',
  'deletion.{hash}': 'phone',

  // The signed-in user.
  caveo_user: 'session',
  kst_my_avatar: 'session',
  kestrava_messages_backup_state: 'session',
  kestrava_unconfirmed_raise: 'session',
  kestrava_seen_alarms: 'session',
  kestrava_drafts: 'session',
  caveo_search_history: 'session',
  'caveo.checkTextsCalls.on': 'session',
  'tc:doc:{id}:*': 'session',
  'tc:pos:{id}:*': 'session',
  'tc:read:{id}:*': 'session',
  'tc:last:{id}': 'session',
  messagesUser: 'session',
  'tileBadge.messages': 'session',
  'tileBadge.shoutAnswers': 'session',
  'tileBadge.countedAt': 'session',
  openShareCodeOnce: 'session',
  'shop.clean': 'session',

  // What she finds again at her next sign-in.
  kestrava_accessible_apps: 'account',
  'caveo_pin_setup_declined_{id}': 'account',
  'sec:{id}:backupState': 'account',
  'crypto.deviceId.{id}': 'account',
  'backfill.transfer': 'account',
  'backfill.waiting': 'account',
  'sec:{id}:*': 'messages',
  'crypto.schema.{id}': 'messages',
  'crypto.pools.{id}': 'messages',
  'crypto.multiDevice.{id}': 'messages',
  shareCode: 'messages',
  shareCodeUser: 'messages',
  // Written by older versions, for whoever used the phone then.
  'sec:*': 'messages',
} as const satisfies Rows;

/** The credential store. */
export const SECRETS = {
  caveo_storage_key: 'phone',
  caveo_biometric_gate: 'phone',
  'messages.datakey.v1': 'phone',
  signup_v2_token: 'phone',
  caveo_session: 'session',
  caveo_refresh: 'session',
  caveo_muted_threads: 'session',
  'caveo_pin_{id}': 'account',
} as const satisfies Rows;

/** The messenger's files. */
export const FILES = { '{hash}-*': 'messages' } as const satisfies Rows;

/** The cache folder: what picking, cropping, filming, recording and sharing leave behind, and pictures from the network. */
export const CACHE = {
  ImagePicker: 'moment',
  ImageManipulator: 'moment',
  'VisionCamera_*': 'moment',
  'nitro_image_*': 'moment',
  Audio: 'moment',
  'kestrava-*': 'moment',
  'warning-card.png': 'moment',
  image_cache: 'session',
} as const satisfies Rows;

/** The name, or names, that a row stands for. */
type NameOf<Row> = Row extends `${infer Start}{${'id' | 'hash'}}${infer End}`
  ? `${Start}${string}${NameOf<End>}`
  : Row extends `${infer Start}*`
    ? `${Start}${string}`
    : Row;

export type ValueName = NameOf<keyof typeof VALUES>;
export type SecretName = NameOf<keyof typeof SECRETS>;
