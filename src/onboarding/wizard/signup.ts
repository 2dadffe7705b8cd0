import type { ResumeAnswer } from '#/api/auth';
import { isRefusal } from '#/api/http';
import { errorMessage } from '../errors';
import type { TurnstileResult } from '../verification/attempts';
import { createCodes } from './codes';
import { createDetails } from './details';
import { createEvidence, type OpenCapture } from './evidence';
import { type Answers, nextIncompleteStep, usernameFrom } from './rules';
import { signupApi } from './signupApi';
import { createSignupState } from './state';
import { createTerms } from './terms';
import { forgetSignupToken, readSignupToken } from './token';

/** The back end says that there is no such sign-up any more. */
const isUnknownSignup = (error: unknown) => isRefusal(error, 401, 403, 404, 410);

interface Surroundings {
  language: string;
  /** One attempt to prove that a person is asking. */
  getResult(): Promise<TurnstileResult>;
  openCapture: OpenCapture;
  /** Leads back to the welcome page. */
  exit(): void;
}

/** A sign-up from the first page to the last: one shared state and what moves it. */
export function createSignup({ language, getResult, openCapture, exit }: Surroundings) {
  const store = createSignupState();
  const { get, set, subscribe } = store;
  const terms = createTerms(store);
  const codes = createCodes(store, getResult);
  let isGone = false;
  const details = createDetails(store, language, async (signupToken) => {
    // The verification page is gone with the screen.
    if (!isGone) await codes.requestEmail(signupToken);
  });
  const evidence = createEvidence(store, openCapture, terms.loadTerms);

  function apply({ accountStatus, progress, reason, failedSteps }: ResumeAnswer, signupToken: string | null) {
    set({ signupToken, progress: progress ?? {} });
    if (accountStatus === 'rejected') {
      set({ step: 'notApproved', rejectReason: reason ?? null, failedSteps: failedSteps ?? [] });
    } else {
      set({ step: accountStatus === 'pending_review' ? 'pending' : 'welcomeBack' });
    }
  }

  async function resumeStored() {
    set({ loading: true, message: null, resumeFailed: false });
    try {
      const token = await readSignupToken();
      if (token) apply(await signupApi.resume(token), token);
    } catch (error) {
      if (isUnknownSignup(error)) await forgetSignupToken();
      else set({ message: { text: errorMessage(error) }, resumeFailed: true });
    }
    set({ loading: false });
  }

  /** Leaves, and forgets the sign-up on this phone; the server keeps it. */
  async function leave() {
    await forgetSignupToken();
    exit();
  }

  return {
    get,
    subscribe,
    /**
     * What the user types and chooses. A field that is being mended is no longer marked as wrong; what was wrong with a
     * handle does not hold for the next one.
     */
    answer(answers: Partial<Answers>) {
      const before = get();
      const { message } = before;
      set(answers);
      const isOtherHandle = usernameFrom(get()) !== usernameFrom(before);
      if (isOtherHandle && message?.key?.startsWith('signupV2.handle_')) set({ message: null });
      else if (message?.field && message.field in answers) set({ message: { ...message, field: undefined } });
    },

    async open(resume?: ResumeAnswer, signupToken?: string) {
      isGone = false;
      if (!resume) return resumeStored();
      apply(resume, signupToken || null);
      set({ loading: false });
    },
    retryResume: resumeStored,

    /** The screen is gone. */
    close() {
      isGone = true;
      codes.dropRequest();
      evidence.discardFiles();
    },

    leave,
    exit,

    ...details,
    backToAboutYou: () => set({ step: 'aboutYou', message: null }),
    ...codes,
    ...evidence,
    retakePassport: () => set({ step: 'passport' }),

    async carryOn() {
      const step = nextIncompleteStep(get().progress);
      if (step === 'rules') await store.run(terms.loadTerms);
      if (step === 'face') evidence.goToFace();
      else set({ step });
    },
    ...terms,
    readToEnd: () => set({ scrolledToEnd: true }),
    toggleAgreed: () => set({ agreed: !get().agreed }),
  };
}

export type Signup = ReturnType<typeof createSignup>;
