import { randomUUID } from 'node:crypto';

export type AccountStatus = 'approved' | 'pending' | 'rejected' | 'closed';

export interface Person {
  id: string;
  username: string;
  workingName: string;
  email: string;
  password: string;
  status: AccountStatus;
  /** A verified professional; other members see only the parts that are open to all. */
  professional: boolean;
  createdAt: number;
  /** "YYYY-MM-DD"; without one the next sign-in asks for it. */
  dateOfBirth?: string;
  phone: string | null;
  language: string;
  marketingConsent: boolean;
  avatarKey: string;
  avatarUrl: string | null;
  avatarPhotoStatus: string;
  usernameChanged: boolean;
}

type NewPerson = Pick<Person, 'username' | 'workingName' | 'email' | 'password' | 'status' | 'createdAt'> &
  Partial<Person>;

/** Others see a photo only once it was reviewed. */
export const shownPhoto = ({ avatarUrl, avatarPhotoStatus }: Person) =>
  avatarPhotoStatus === 'approved' ? avatarUrl : null;

const same = (a: string, b: string) => a.trim().toLowerCase() === b.trim().toLowerCase();

export class People {
  private list: Person[] = [];

  all(): readonly Person[] {
    return this.list;
  }

  byId(id: string) {
    return this.list.find((person) => person.id === id);
  }

  byEmail(email: string) {
    return this.list.find((person) => same(person.email, email));
  }

  byUsername(username: string) {
    return this.list.find((person) => same(person.username, username.trim().replace(/^@/, '')));
  }

  add(person: NewPerson): Person {
    const whole: Person = {
      id: randomUUID(),
      professional: true,
      phone: null,
      language: 'en',
      marketingConsent: false,
      avatarKey: 'queen',
      avatarUrl: null,
      avatarPhotoStatus: 'none',
      usernameChanged: false,
      ...person,
    };
    this.list.push(whole);
    return whole;
  }

  remove(id: string) {
    this.list = this.list.filter((person) => person.id !== id);
  }

  reset() {
    this.list = [];
  }
}
