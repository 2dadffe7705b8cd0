import { onForgetUser } from '#/api/signOut';
import { clearForUser } from './readingStore';

export { TheCodeScreen } from './TheCodeScreen';

// Here and not in the store: a sign-out clears it also when the handbook has not been opened since the start.
onForgetUser(clearForUser);
