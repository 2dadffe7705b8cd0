import type { SignupProgress } from '#/api/auth';
import { dateOfBirthFault } from '#/ui/dateOfBirth';
import { USERNAME_PATTERN } from '#/ui/usernames';
import { isDateShape, isEmail, type Message, PASSWORD_MIN } from '../rules';

export type SignupStep =
  | 'aboutYou'
  | 'nameHandle'
  | 'emailCode'
  | 'mobileCode'
  | 'passport'
  | 'face'
  | 'rules'
  | 'pending'
  | 'welcomeBack'
  | 'notApproved';

/** Eight steps that feel like three: who you are, how to reach you, that it is you. */
export const STEP_PARTS = [
  [1, 2],
  [3, 4],
  [5, 6, 7, 8],
];
export const STEP_COUNT = STEP_PARTS.flat().length;

export const GENDER_OPTIONS = [
  { value: 'female', label: 'signupV2.gender_female' },
  { value: 'male', label: 'signupV2.gender_male' },
  { value: 'trans_woman', label: 'signupV2.gender_trans_woman' },
  { value: 'trans_man', label: 'signupV2.gender_trans_man' },
] as const;

/** What a person types and chooses on the way. */
export interface Answers {
  legalName: string;
  email: string;
  password: string;
  dateOfBirth: string;
  gender: string | null;
  workingName: string;
  /** The handle as typed, while it does not follow the working name. */
  handleText: string;
  useWorkingName: boolean;
  emailCode: string;
  phone: string;
  phoneCode: string;
}

/** A message about one field. */
export interface FieldMessage extends Message {
  field?: keyof Answers;
}

const END_SLACK = 24;

/** A date as the server reads it. People also type it with blanks. */
export const dateFrom = (typed: string): string => typed.trim().replace(/\s*-\s*|\s+/g, '-');

export function usernameFrom({ useWorkingName, workingName, handleText }: Answers): string {
  const typed = (useWorkingName ? workingName : handleText).trim().toLowerCase();
  return useWorkingName ? typed.replace(/[^a-z0-9_]/g, '') : typed;
}

/** The field that the username comes from. */
export const handleField = ({ useWorkingName }: Answers) => (useWorkingName ? 'workingName' : 'handleText');

/** The first thing that is missing on the page about the person. */
export function aboutYouFault(answers: Answers, now = Date.now()): FieldMessage | null {
  const { legalName, email, password, dateOfBirth, gender } = answers;
  if (!legalName.trim()) return { key: 'signupV2.enter_legal_name', field: 'legalName' };
  if (!isEmail(email)) return { key: 'signupV2.enter_valid_email', field: 'email' };
  if (password.length < PASSWORD_MIN) return { key: 'signupV2.password_too_short', field: 'password' };
  if (!isDateShape(dateFrom(dateOfBirth))) return { key: 'signupV2.enter_dob', field: 'dateOfBirth' };
  // A Thai year is 543 ahead. Every other date is the server's to judge.
  const dateFault = dateOfBirthFault(dateFrom(dateOfBirth), now);
  if (dateFault === 'dobGate.date_of_birth_cant_be') return { key: dateFault, field: 'dateOfBirth' };
  if (!gender) return { key: 'signupV2.choose_gender', field: 'gender' };
  return null;
}

export function nameFault(answers: Answers): FieldMessage | null {
  if (!answers.workingName.trim()) return { key: 'signupV2.enter_working_name', field: 'workingName' };
  if (!USERNAME_PATTERN.test(usernameFrom(answers)))
    return { key: 'signupV2.handle_invalid', field: handleField(answers) };
  return null;
}

/** The page with the terms comes last, also once they are accepted: it sends the sign-up, which may have failed. */
export function nextIncompleteStep(progress: SignupProgress): SignupStep {
  if (!progress.email_confirmed) return 'emailCode';
  if (!progress.phone_confirmed) return 'mobileCode';
  if (!progress.evidence_ref) return 'passport';
  if (!progress.liveness_ref) return 'face';
  return 'rules';
}

/** Whether a text in a box of this height has been scrolled to its end. */
export const isReadToEnd = (boxHeight: number, offset: number, textHeight: number): boolean =>
  boxHeight + offset >= textHeight - END_SLACK;

/** Whether there is nothing to scroll, once both heights are known. */
export const fitsBox = (boxHeight: number, textHeight: number): boolean =>
  boxHeight > 0 && textHeight > 0 && textHeight <= boxHeight + 4;
