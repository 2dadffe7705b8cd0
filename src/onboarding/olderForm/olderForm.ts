/*
 * Keeps the state of a multi-page application form and sends it off. Pages read the state through
 * `get` and `subscribe` and change it through the returned methods; a typed handle is also checked
 * with the server after a pause. Submitting uploads both pieces of evidence, registers with their
 * references, then deletes the local files and resets the state. The form owns the captured files
 * from the moment they are handed over, so `close()` has to be called when the form is left.
 */
import {
  type AuthResult,
  type CapturedFile,
  type LivenessRecording,
  type RegistrationBody,
  uploadIdDocument,
  uploadLiveness,
  usernameAvailable,
} from '#/api/auth';
import type { TextKey } from '#/i18n';
import { deleteFile } from '#/platform/files';
import { normalisePhone } from '#/ui/phoneNumbers';
import { normaliseUsername } from '#/ui/usernames';
import { codeFromError, errorMessage } from '../errors';
import { createFormState } from '../formState';
import type { Message } from '../rules';
import {
  type Details,
  type DetailsFault,
  detailsFault,
  type HandleStatus,
  handleClass,
  handleRefused,
  handleStatusFrom,
} from './rules';

/**
 * Counted from the last change of the handle; each new one starts the wait again.
 */
const CHECK_DELAY_MS = 400;

export type OlderFormStep = 'nameEmail' | 'verify' | 'locationTerms' | 'pending';

export interface OlderFormState extends Details {
  idPhoto: CapturedFile | null;
  liveness: LivenessRecording | null;
  city: string;
  phone: string;
  termsAccepted: boolean;
  marketingConsent: boolean;
  busy: boolean;
  /** What the first page has to tell; `message` is the last one's. */
  detailsMessage: DetailsFault | null;
  message: Message | null;
}

/**
 * Serves as the initial state and again as the reset after a successful registration, which also
 * clears the password.
 */
const START: OlderFormState = {
  displayName: '',
  handle: '',
  handleStatus: 'idle',
  email: '',
  password: '',
  dateOfBirth: '',
  gender: null,
  idPhoto: null,
  liveness: null,
  city: '',
  phone: '',
  termsAccepted: false,
  marketingConsent: false,
  busy: false,
  detailsMessage: null,
  message: null,
};

/**
 * Refusals that concern the handle, with the status each one gives the field. The key type admits
 * `undefined`, so an error without a code can be looked up without a guard and simply finds
 * nothing.
 */
const HANDLE_REFUSALS = new Map<string | undefined, HandleStatus>([
  ['USERNAME_TAKEN', 'taken'],
  ['USERNAME_RESERVED', 'reserved'],
  ['USERNAME_INVALID', 'invalid'],
]);

const REFUSALS = new Map<string | undefined, TextKey>([
  ['UNDER_18', 'onboarding.you_must_be_18_or'],
  ['DOB_INVALID', 'onboarding.that_date_of_birth_isnt'],
  ['ID_REQUIRED', 'onboarding.please_add_your_id_or'],
]);

interface Surroundings {
  register(body: RegistrationBody): Promise<AuthResult>;
  goTo(step: OlderFormStep): void;
}

/** The older way to apply for an account: a form of three pages that is sent in one go. */
export function createOlderForm({ register, goTo }: Surroundings) {
  const { get, set, subscribe, run } = createFormState(START);
  // The number of the latest check. A request remembers its number and its answer is dropped if
  // this has moved on, so raising it cancels whatever is under way.
  let checks = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  /** Asks about a handle once the typing pauses. Only the answer about the latest one counts. */
  function checkHandle(handle: string): HandleStatus {
    clearTimeout(timer);
    // Taken before the early return, so that even a short or invalid handle outdates an earlier
    // request. Clearing the timer alone would not stop one already sent.
    const mine = ++checks;
    const known = handleClass(handle);
    if (known !== 'ok') return known;
    timer = setTimeout(async () => {
      // A failed request becomes the status `error`, which `detailsFault` lets pass; the
      // registration itself then decides about the handle.
      const handleStatus = await usernameAvailable(handle).then(handleStatusFrom, () => 'error' as const);
      if (mine === checks) set({ handleStatus });
    }, CHECK_DELAY_MS);
    return 'checking';
  }

  // Names the first thing that keeps the form from being sent, or null if it is complete.
  function missing(): TextKey | null {
    const { termsAccepted, idPhoto, liveness } = get();
    if (!termsAccepted) return 'onboarding.please_agree_to_the_terms';
    if (!idPhoto) return 'onboarding.please_add_a_photo_of';
    return liveness ? null : 'onboarding.please_complete_the_liveness_check';
  }

  // Turns a failed submission into the last page's message. A refused handle is told on the first
  // page instead: the fault goes into `detailsMessage`, the user is led there, and null leaves the
  // last page without a message.
  function explain(error: unknown): Message | null {
    const handleStatus = HANDLE_REFUSALS.get(codeFromError(error));
    if (handleStatus) {
      // Keeps a late availability answer from overwriting the refusal.
      checks += 1;
      set({ handleStatus, detailsMessage: handleRefused() });
      goTo('nameEmail');
      return null;
    }
    const key = REFUSALS.get(codeFromError(error));
    return key ? { key } : { text: errorMessage(error) };
  }

  /** Deletes the passport photo and the face video from the phone. */
  function discardFiles() {
    const { idPhoto, liveness } = get();
    for (const file of [idPhoto, liveness]) if (file) deleteFile(file.uri);
    // Forgetting the files makes a second call harmless, as when `close()` follows a successful
    // submission.
    set({ idPhoto: null, liveness: null });
  }

  /** A field that is being mended is no longer marked as wrong. */
  function fill(answers: Partial<OlderFormState>) {
    const { detailsMessage } = get();
    // Looks for the key, not its value, so emptying a field counts as mending too. With a fault on
    // `email`, an answer containing `email` keeps the text on show but drops the field mark.
    const isMended = detailsMessage?.field !== undefined && detailsMessage.field in answers;
    set({ ...answers, ...(isMended && { detailsMessage: { text: detailsMessage.text } }) });
  }

  return {
    get,
    subscribe,
    // The handle is left out of the type because it must go through `typeHandle`, which normalises
    // and checks it.
    answer: (answers: Partial<Omit<OlderFormState, 'handle' | 'handleStatus'>>) => fill(answers),
    typeHandle(typed: string) {
      const handle = normaliseUsername(typed);
      // Skips input that normalises to the same handle, such as a "!" typed after "robin", so that
      // it neither restarts the check nor clears a fault.
      if (handle !== get().handle) fill({ handle, handleStatus: checkHandle(handle) });
    },
    keepPhoto(idPhoto: CapturedFile) {
      const { idPhoto: old } = get();
      if (old) deleteFile(old.uri);
      set({ idPhoto });
    },
    keepRecording(liveness: LivenessRecording) {
      const { liveness: old } = get();
      if (old) deleteFile(old.uri);
      set({ liveness });
    },

    handleContinueFromNameEmail() {
      // A handle still in `checking` passes, so the user need not wait for the server. The result
      // is stored even when null, which removes an earlier fault.
      const detailsMessage = detailsFault(get(), Date.now());
      set({ detailsMessage });
      if (!detailsMessage) goTo('verify');
    },

    async handleSubmitForVerification() {
      const key = missing();
      if (key) return set({ message: { key } });
      // One snapshot for the whole submission: edits made during the uploads do not reach the
      // request.
      const state = get();
      await run(async () => {
        // The casts hold because `missing()` has just ruled out null. If any of the three requests
        // fails, the lines below it do not run, so files and answers remain for another try, which
        // uploads both again.
        const { evidenceRef: livenessRef } = await uploadLiveness(state.liveness as LivenessRecording);
        const { evidenceRef } = await uploadIdDocument(state.idPhoto as CapturedFile);
        const city = state.city.trim();
        const phoneNumber = normalisePhone(state.phone);
        await register({
          email: state.email.trim(),
          password: state.password,
          workingName: state.displayName.trim(),
          ...(city && { city }),
          ...(phoneNumber && { phoneNumber }),
          termsAccepted: true,
          role: 'professional',
          username: state.handle.trim(),
          gender: state.gender,
          dateOfBirth: state.dateOfBirth.trim(),
          marketingConsent: state.marketingConsent,
          method: 'photo_id',
          evidenceRef,
          livenessRef,
        });
        // Must come before the reset, because `START` holds null for both files and their URIs
        // would be lost undeleted.
        discardFiles();
        set(START);
        goTo('pending');
      }, explain);
    },

    /** The screen is gone. */
    close() {
      checks += 1;
      clearTimeout(timer);
      discardFiles();
    },
  };
}

export type OlderForm = ReturnType<typeof createOlderForm>;
