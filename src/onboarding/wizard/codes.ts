/*
 * Requests the codes for e-mail and phone and checks the ones typed in. A request first obtains a
 * verification token, then calls the server, and writes its result to the store only while its
 * number is still the latest. A confirmed code drops a request that is still running, merges the
 * new progress and moves to the next step; a failed check leaves the step as it is.
 */
import type { SignupProgress } from '#/api/auth';
import { type Change, createAttempts, settle } from '#/api/outcome';
import { inBackground } from '#/base/inBackground';
import { normalisePhone } from '#/ui/phoneNumbers';
import { errorMessage } from '../errors';
import type { TurnstileResult } from '../verification/attempts';
import type { SignupStep } from './rules';
import { signupApi, WRONG_CODE } from './signupApi';
import type { SignupStateStore } from './state';

const CODE_MIN = 4;
const PHONE_MIN = 5;

/** The codes by e-mail and text. Each request for one first proves that a person is asking. */
export function createCodes({ get, set, run }: SignupStateStore, getResult: () => Promise<TurnstileResult>) {
  // The number of the newest request. `dropRequest` raises it too, which makes a running request
  // stale without starting another.
  let latest = 0;
  /** A code works once: where the answer to it got lost, it would be wrong the next time. */
  const confirm = createAttempts();

  /** Results of the request that is under way are ignored from now on. */
  function dropRequest() {
    // A stale request no longer clears its own flag, so it has to be cleared here.
    latest += 1;
    set({ requestingCode: false, verifyFailedOn: null });
  }

  /** The token of the first of two attempts that gives one. */
  async function turnstileToken(isOver: () => boolean): Promise<string | null> {
    // When the request was dropped meanwhile, no second attempt is made; the caller checks for
    // that itself before it uses the answer.
    const first = await getResult();
    if (first.token || isOver()) return first.token;
    const second = await getResult();
    if (second.token || isOver()) return second.token;
    // The later reason wins: `timeout` followed by `no_answer` is stored and reported as
    // `no_answer`.
    const reason = second.reason ?? first.reason ?? 'no_answer';
    set({ verifyReason: reason });
    inBackground(signupApi.reportTurnstileFailure(reason, 'android'));
    return null;
  }

  async function requestCode(kind: 'email' | 'phone', changeWith: (turnstileToken: string) => Change): Promise<void> {
    // If request 1 is waiting when request 2 starts, `latest` is 2, and request 1 stops at its
    // next check.
    const mine = ++latest;
    const isOver = () => mine !== latest;
    set({ requestingCode: true, codeRequestFailed: false, verifyFailedOn: null, message: null });
    try {
      const token = await turnstileToken(isOver);
      if (isOver()) return;
      // A null outcome means that there was no token and the server was not asked for a code; only
      // this case sets `verifyFailedOn`.
      const outcome = token ? await settle(changeWith(token)) : null;
      if (isOver()) return;
      if (!outcome) set({ codeRequestFailed: true, verifyFailedOn: kind });
      else if (outcome.end !== 'done') set({ codeRequestFailed: true, message: { text: outcome.error.message } });
      // The code may be on its way although its answer got lost: there is a field for it.
      if (kind === 'phone' && outcome && outcome.end !== 'refused') set({ phoneCodeSent: true });
    } catch (error) {
      if (!isOver()) set({ codeRequestFailed: true, message: { text: errorMessage(error) } });
    }
    // A stale request must leave the flag alone, since it may belong to a newer one.
    if (!isOver()) set({ requestingCode: false });
  }

  async function requestEmail(signupToken: string) {
    if (get().requestingCode) return;
    await requestCode('email', (turnstileToken) => signupApi.emailRequest(signupToken, turnstileToken));
  }

  async function requestPhone() {
    const { signupToken } = get();
    const phone = normalisePhone(get().phone);
    if (!signupToken || phone.length < PHONE_MIN) {
      set({ message: { key: 'signupV2.enter_mobile', field: 'phone' } });
      return;
    }
    set({ phone });
    await run(() =>
      requestCode('phone', (turnstileToken) => signupApi.phoneRequest(signupToken, phone, turnstileToken)),
    );
  }

  async function verify(
    field: 'emailCode' | 'phoneCode',
    check: (token: string, code: string) => Change,
    confirmed: SignupProgress,
    next: SignupStep,
  ) {
    const { signupToken } = get();
    // Spaces do not count: " 123 " is three characters long, below the minimum of four, and is
    // turned down without a call.
    const code = get()[field].trim();
    if (!signupToken || code.length < CODE_MIN) {
      set({ message: { key: 'signupV2.enter_code', field } });
      return;
    }
    await run(async () => {
      // The field is part of the name, so the same digits by e-mail and by text count as two
      // different tries.
      const outcome = await confirm(check(signupToken, code), `${field} ${code}`);
      if (outcome.end === 'done') {
        // Without this, a resend still under way could put its error on the next page.
        dropRequest();
        set({ progress: { ...get().progress, ...confirmed }, step: next });
      } else if (outcome.error.code === WRONG_CODE) {
        set({ message: { key: 'signupV2.code_wrong', field } });
      } else {
        // Other errors are left to `run`; only a wrong code is tied to the field.
        throw outcome.error;
      }
    });
  }

  return {
    dropRequest,
    requestEmail,
    requestPhone,
    verifyEmail: () => verify('emailCode', signupApi.emailVerify, { email_confirmed: true }, 'mobileCode'),
    verifyPhone: () => verify('phoneCode', signupApi.phoneVerify, { phone_confirmed: true }, 'passport'),
    async retryVerify() {
      const { signupToken, verifyFailedOn } = get();
      if (!signupToken) return;
      // `requestPhone` checks the number again and brings its own `run`; `requestEmail` has none,
      // so it is wrapped here.
      if (verifyFailedOn === 'phone') await requestPhone();
      else await run(() => requestEmail(signupToken));
    },
  };
}
