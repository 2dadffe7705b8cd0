import { DAY } from './clock.ts';
import type { AccountStatus } from './people.ts';
import type { World } from './world.ts';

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
  /**
   * A second phone, by its label. It takes pushes and is never used, so that alarms reach this person and a single
   * developer can try a check-in.
   */
  otherPhone?: string;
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
    otherPhone: 'Pixel 9',
    note: 'has a full circle: Noor, Theo and Ploy',
  },
  {
    id: 'u-noor',
    username: 'noor',
    workingName: 'Noor',
    phone: '+447700900102',
    dateOfBirth: '1988-11-03',
    otherPhone: 'Galaxy S24',
    note: 'in the circles of Marisol and Theo; has asked Imani into hers',
  },
  {
    id: 'u-theo',
    username: 'theo',
    workingName: 'Theo',
    phone: '+447700900103',
    dateOfBirth: '1994-07-21',
    avatarKey: 'king',
    otherPhone: 'Fairphone 5',
    note: 'in the circle of Marisol; may go into Vendry while it is in maintenance',
  },
  {
    id: 'u-ploy',
    username: 'ploy',
    workingName: 'Ploy',
    phone: '+447700900104',
    dateOfBirth: '1996-02-08',
    language: 'th',
    note: 'in the circle of Marisol, but without a phone that an alarm reaches',
  },
  {
    id: 'u-imani',
    username: 'imani',
    workingName: 'Imani',
    phone: '+447700900105',
    dateOfBirth: '1985-09-30',
    note: 'new here: has neither rehearsed nor chosen her three',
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
export const DEMO_SIGN_INS = PEOPLE.map(({ id, username, workingName, status, note }) => ({
  id,
  username,
  workingName,
  isPending: status === 'pending',
  email: `${username}@example.com`,
  password: DEMO_PASSWORD,
  note,
}));

/** Who has asked whom into their three; all but the last have said yes. */
export const DEMO_CIRCLES: [owner: string, member: string, state: 'accepted' | 'invited'][] = [
  ['u-marisol', 'u-noor', 'accepted'],
  ['u-marisol', 'u-theo', 'accepted'],
  ['u-marisol', 'u-ploy', 'accepted'],
  ['u-noor', 'u-marisol', 'accepted'],
  ['u-theo', 'u-noor', 'accepted'],
  ['u-noor', 'u-imani', 'invited'],
];

const WELCOME = {
  channel: 'account',
  title: 'Welcome to Kestrava',
  body: 'Choose your three people first: they are who an alarm reaches.',
  eventType: 'account.welcome',
  filteredReason: 'feed_only',
} as const;

/** Fills an empty world with the demo people and their phones. */
export function seed({ clock, notices, people, tokens }: World) {
  PEOPLE.forEach(({ note, otherPhone, ...person }, index) => {
    const { id } = people.add({
      status: 'approved',
      ...person,
      email: `${person.username}@example.com`,
      password: DEMO_PASSWORD,
      createdAt: clock.now() - (200 - index * 20) * DAY,
    });
    notices.add(id, WELCOME);
    if (!otherPhone) return;
    const session = tokens.open(id);
    tokens.bindDevice(session, { id: `phone-of-${id}`, label: otherPhone });
    tokens.bindPushToken(session, `phone-of-${id}`);
  });
}
