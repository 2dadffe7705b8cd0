import { DAY } from './clock.ts';
import type { AccountStatus, NewPerson } from './people.ts';

export const DEMO_PASSWORD = 'kestrava-demo';

interface DemoPerson {
  id: string;
  username: string;
  workingName: string;
  phone: string;
  dateOfBirth?: string;
  language?: string;
  avatarKey?: string;
  status?: AccountStatus;
  professional?: boolean;
  /** What a person who tries the app should know about this account. */
  note: string;
}

// The phone numbers are of the range kept free for fiction.
const PEOPLE: DemoPerson[] = [
  {
    id: 'u-marisol',
    username: 'marisol',
    workingName: 'Marisol',
    phone: '+447700900101',
    dateOfBirth: '1991-04-12',
    note: 'has a full circle: Noor, Theo and Ploy',
  },
  {
    id: 'u-noor',
    username: 'noor',
    workingName: 'Noor',
    phone: '+447700900102',
    dateOfBirth: '1988-11-03',
    note: 'in the circles of Marisol and Theo',
  },
  {
    id: 'u-theo',
    username: 'theo',
    workingName: 'Theo',
    phone: '+447700900103',
    dateOfBirth: '1994-07-21',
    avatarKey: 'king',
    note: 'in the circle of Marisol',
  },
  {
    id: 'u-ploy',
    username: 'ploy',
    workingName: 'Ploy',
    phone: '+447700900104',
    dateOfBirth: '1996-02-08',
    language: 'th',
    note: 'in the circle of Marisol; uses the app in Thai',
  },
  {
    id: 'u-imani',
    username: 'imani',
    workingName: 'Imani',
    phone: '+447700900105',
    dateOfBirth: '1985-09-30',
    note: 'new here: nobody in her circle yet',
  },
  {
    id: 'u-rafa',
    username: 'rafa',
    workingName: 'Rafa',
    phone: '+447700900106',
    language: 'pt',
    avatarKey: 'king',
    professional: false,
    note: 'is asked for his date of birth; not a verified professional',
  },
  {
    id: 'u-wren',
    username: 'wren',
    workingName: 'Wren',
    phone: '+447700900107',
    dateOfBirth: '1999-12-17',
    status: 'pending',
    note: 'still waits for approval',
  },
];

/** The accounts that a person can sign in with; all share `DEMO_PASSWORD`. */
export const DEMO_SIGN_INS = PEOPLE.map(({ username, note }) => ({
  email: `${username}@example.com`,
  password: DEMO_PASSWORD,
  note,
}));

export function demoPeople(now: number): NewPerson[] {
  return PEOPLE.map(({ note, ...person }, index) => ({
    status: 'approved',
    ...person,
    email: `${person.username}@example.com`,
    password: DEMO_PASSWORD,
    createdAt: now - (200 - index * 20) * DAY,
  }));
}
