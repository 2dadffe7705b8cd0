import { answerOf, createAttempts, settle } from '#/api/outcome';
import { codeFromError, errorMessage } from '../errors';
import type { Message } from '../rules';
import { signupApi } from './signupApi';
import type { SignupStateStore } from './state';

const DOCUMENTS = ['terms_of_use', 'privacy_policy', 'code_of_conduct'] as const;

/** The terms that a person accepts, and the sending of the whole sign-up to the reviewers. */
export function createTerms({ get, set, run }: SignupStateStore) {
  const handIn = createAttempts();

  async function loadTerms() {
    const loadedTerms = await signupApi.termsVersions().catch(() => get().loadedTerms);
    set({ loadedTerms });
  }

  async function explain(error: unknown): Promise<Message> {
    if (codeFromError(error) !== 'TERMS_VERSION_STALE') return { text: errorMessage(error) };
    await loadTerms();
    return { key: 'signupV2.terms_changed' };
  }

  return {
    loadTerms,

    async acceptRules() {
      const { signupToken, agreed } = get();
      if (!signupToken || !agreed) return;
      await run(async () => {
        const versions = get().loadedTerms ?? (await signupApi.termsVersions());
        const documents = DOCUMENTS.map((document) => ({ document, version: versions[document] }));
        const { send, find } = signupApi.finalize(signupToken);
        const acceptAndSend = async () => {
          await answerOf(settle(signupApi.termsAccept(signupToken, documents)));
          set({ progress: { ...get().progress, terms_accepted: true } });
          return send();
        };
        // One change: a sign-up that is in review already may take no terms any more.
        await answerOf(handIn({ send: acceptAndSend, find }));
        set({ step: 'pending' });
      }, explain);
    },
  };
}
