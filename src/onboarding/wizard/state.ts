import type { CapturedFile, LivenessRecording, SignupProgress } from '#/api/auth';
import { createFormState } from '../formState';
import type { Answers, FieldMessage, SignupStep } from './rules';
import type { TermsVersions } from './signupApi';

/** How much of the evidence has left; `pct` is of the whole, not of the one file. */
export interface UploadProgress {
  what: 'face' | 'passport';
  pct: number;
}

export interface SignupState extends Answers {
  step: SignupStep;
  /** The look for an unfinished sign-up still runs. */
  loading: boolean;
  /** It found one but could not read it; a further try may. */
  resumeFailed: boolean;
  /** A call that a button has started runs. */
  busy: boolean;
  message: FieldMessage | null;
  signupToken: string | null;
  progress: SignupProgress;
  rejectReason: string | null;
  failedSteps: string[];

  /** A code has been asked for, and the answer is not here yet. */
  requestingCode: boolean;
  /** The newest request for one has failed: as far as the app knows, none was sent. */
  codeRequestFailed: boolean;
  phoneCodeSent: boolean;
  /** Whose code was asked for when the last human verification failed, and why it did. */
  verifyFailedOn: 'email' | 'phone' | null;
  verifyReason: string | null;

  passportPhoto: CapturedFile | null;
  faceRecording: LivenessRecording | null;
  /** What the server calls the files that have reached it in this visit. */
  documentRef: string | null;
  livenessRef: string | null;
  upload: UploadProgress | null;

  loadedTerms: TermsVersions | null;
  scrolledToEnd: boolean;
  agreed: boolean;
}

const START: SignupState = {
  step: 'aboutYou',
  loading: true,
  resumeFailed: false,
  busy: false,
  message: null,
  signupToken: null,
  progress: {},
  rejectReason: null,
  failedSteps: [],

  legalName: '',
  email: '',
  password: '',
  dateOfBirth: '',
  gender: null,
  workingName: '',
  handleText: '',
  useWorkingName: true,
  emailCode: '',
  phone: '',
  phoneCode: '',

  requestingCode: false,
  codeRequestFailed: false,
  phoneCodeSent: false,
  verifyFailedOn: null,
  verifyReason: null,

  passportPhoto: null,
  faceRecording: null,
  documentRef: null,
  livenessRef: null,
  upload: null,

  loadedTerms: null,
  scrolledToEnd: false,
  agreed: false,
};

export const createSignupState = () => createFormState(START);

export type SignupStateStore = ReturnType<typeof createSignupState>;
