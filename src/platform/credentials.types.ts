import type { SecretName } from './kept';

export interface Credential {
  username: string;
  password: string;
}

export interface CredentialPrompt {
  title: string;
  cancel: string;
}

/** The phone's secure store, one entry for each service name. Every operation may fail. */
export interface CredentialStore {
  /**
   * With a prompt, the phone asks for a biometric check unless one was just passed. An entry whose key the phone has lost
   * is gone, from the second start on that finds it so.
   */
  get(service: SecretName, prompt?: CredentialPrompt): Promise<Credential | null>;
  /** With a prompt, the entry is made and later read only after a biometric check. */
  set(service: SecretName, credential: Credential, prompt?: CredentialPrompt): Promise<void>;
  /**
   * Shows the system's own prompt, every time, and answers whether the check was passed. Entries with a prompt can then
   * be read for some seconds without another one, as they can after the phone itself was unlocked.
   */
  confirm(prompt: CredentialPrompt): Promise<boolean>;
  has(service: SecretName): Promise<boolean>;
  remove(service: string): Promise<void>;
  /** The service names of all entries. */
  names(): Promise<string[]>;
  /** The kind of biometric check the phone offers ("Fingerprint", "Face", …), or null. */
  biometryType(): Promise<string | null>;
}
