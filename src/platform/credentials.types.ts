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
  /** With a prompt, the phone asks for a biometric check first; cancelled or failed, there is no entry. */
  get(service: string, prompt?: CredentialPrompt): Promise<Credential | null>;
  /** With a prompt, the entry is made and later read only after a biometric check. */
  set(service: string, credential: Credential, prompt?: CredentialPrompt): Promise<void>;
  has(service: string): Promise<boolean>;
  remove(service: string): Promise<void>;
  /** The kind of biometric check the phone offers ("Fingerprint", "Face", …), or null. */
  biometryType(): Promise<string | null>;
}
