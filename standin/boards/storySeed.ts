import { randomInt, randomUUID } from 'node:crypto';
import { DAY, HOUR, MINUTE } from '../clock.ts';
import { dice } from '../dice.ts';
import { REACTIONS, type Story } from './stories.ts';

const MOODS = [
  'quiet',
  'brave',
  'velvet',
  'salty',
  'golden',
  'sleepy',
  'lucky',
  'wild',
  'gentle',
  'northern',
  'paper',
  'midnight',
  'honest',
  'copper',
  'rainy',
  'slow',
];
const ANIMALS = [
  'heron',
  'fox',
  'otter',
  'magpie',
  'lynx',
  'sparrow',
  'seal',
  'moth',
  'badger',
  'kestrel',
  'hare',
  'newt',
  'raven',
  'wren',
  'marten',
  'finch',
];

const newPenName = () =>
  `${MOODS[randomInt(MOODS.length)]}-${ANIMALS[randomInt(ANIMALS.length)]}-${randomInt(10, 100)}`;

const WHOLE = [
  'He booked two hours and slept through one and a half of them. Woke up, said it was the best rest he had had since the funeral, and paid for a third so that I could finish my book.',
  'My neighbour thinks I am a night nurse. Last week she brought soup because I looked tired. I have never felt so guilty about a leek.',
  'I raised my rate in January and was sure that nobody would call. Nobody who haggles has called since.',
  'Ten years today. I started because the rent was due and stayed because I was good at it. I have paid off my mother’s flat, learned two languages from regulars and bought a van. People ask when I will stop. Nobody asks the dentist.\n\nWhat I would tell myself on the first day: charge for the travel, trust your stomach, keep one evening a week that belongs to nobody, and find three people who know where you are. I did the last one much too late.\n\nTo everybody who is new here: you are not alone with it, even when it feels that way at four in the morning on a platform in the rain.',
  'Told my sister. She was silent for a whole minute and then asked whether I get sick pay.',
  'A regular retired and brought me his plants. I now own eleven ferns and a spreadsheet for watering them.',
  'First time that I pressed the button for real. Nothing had happened yet, only that feeling. Two of my three were on the phone before I had reached the stairs. I cried in the taxi, and not because of him.',
  'ลูกค้าประจำพาแม่มาส่งที่สถานีเดียวกับฉัน เราสองคนทำเป็นไม่รู้จักกัน แม่เขาชมว่ากระเป๋าฉันสวย',
  'Hoje disse não três vezes antes do almoço. Foi o melhor dia do mês.',
  'He asked what my real name was. I said: the one that you transferred the deposit to.',
  'Took a week off. On day two I had cleaned the oven. On day three I understood why people have hobbies. On day five I was asleep by nine with the window open, and on day seven I did not want to go back, and that is how I know that I needed two.',
  '💅',
  'Me preguntó si era feliz. Le dije que los martes sí.',
  'Somebody recognised me at the school gate. She looked at me, I looked at her, and then she said: "Same agency, 2019, you had the red coat." We are going for a coffee on Thursday.',
];

const BEGINNINGS = [
  'Bank clerk asked what I do.',
  'Three cancellations before noon.',
  'New city, new sheets, no idea where the light switch is.',
  'He arrived with flowers for the wrong person.',
  'I finally did my taxes.',
  'My phone died in the middle of a booking.',
  'A regular asked me to his wedding.',
  'The hotel lift stopped between two floors.',
  'I left my good shoes in a taxi.',
  'Somebody wrote me a very long message about his cat.',
  'My landlord came by without a word.',
  'I said the price and then, for once, said nothing else.',
];
const MIDDLES = [
  'I took a breath and counted to ten, like my friend here taught me.',
  'A year ago I would have said sorry for it.',
  'I laughed so hard that the neighbours knocked.',
  'For a moment I wanted to tell him everything.',
  'I wrote it all down so that I would not talk myself out of it later.',
  'Nobody tells you how much of this work is waiting.',
  'I put the kettle on, because what else do you do.',
  'It turned out that he was more nervous than I was.',
  'My three had already sent me hearts before I was home.',
  'I checked the door twice and then once more.',
];
const ENDINGS = [
  'Best Tuesday in months.',
  'I am still thinking about it.',
  'Tomorrow I sleep until ten.',
  'Does it get easier? Asking honestly.',
  'Never again without a deposit.',
  'I bought myself the expensive cheese.',
  'That was the whole story, and I needed to tell somebody.',
  'If you are reading this on a train: me too.',
  'I deserve a medal or a bath.',
  'The rain had stopped by then.',
  'Next time I bring snacks.',
];

export function inventStories(count: number, now: number, writerId?: string, seed = count): Story[] {
  const { below, pick } = dice(seed);
  return Array.from({ length: count }, (_, index) => {
    const middles = Array.from({ length: below(5) ? 1 : 4 }, () => pick(MIDDLES));
    return {
      ...newStory(writerId ?? `member-${below(60)}`, [pick(BEGINNINGS), ...middles, pick(ENDINGS)].join(' ')),
      state: 'approved',
      createdAt: now - 3 * HOUR - index * 47 * MINUTE - below(40) * MINUTE,
      otherReactions: Object.fromEntries(REACTIONS.map(({ key }) => [key, below(3) ? below(40) : 0])),
    };
  });
}

export const newStory = (writerId: string, body: string): Story => ({
  id: randomUUID(),
  writerId,
  penName: newPenName(),
  body,
  state: 'pending',
  createdAt: 0,
  otherReactions: {},
  reactions: new Map(),
  reporters: new Set(),
});

/** One of each state, for a look at what their writer sees. */
const OWN: [body: string, state: Story['state'], ageInDays: number, reason?: string][] = [
  ['My cat has learned to press the doorbell. I have aged ten years.', 'approved', 1],
  ['I met an old regular in the supermarket. We compared yoghurts.', 'auto_hidden', 3],
  ['He is called Gareth, he drives a blue van, and you should all know it.', 'rejected', 5, 'It names a person.'],
  ['A story that I would rather not have told.', 'taken_down', 9],
  ['This one I have deleted myself.', 'removed_by_author', 12],
];

export function seedStories(now: number): Story[] {
  const { below } = dice(3);
  const reactions = () => Object.fromEntries(REACTIONS.map(({ key }) => [key, below(3) ? below(60) : 0]));
  const whole = WHOLE.map((body, index) => ({
    ...newStory(`member-${index}`, body),
    state: 'approved' as const,
    createdAt: now - 4 * MINUTE - index * index * MINUTE,
    otherReactions: reactions(),
  }));
  const own = OWN.map(([body, state, age, rejectReason]) => ({
    ...newStory('u-marisol', body),
    state,
    rejectReason,
    createdAt: now - age * DAY,
    otherReactions: state === 'approved' ? reactions() : {},
  }));
  return [...whole, ...own, ...inventStories(280, now)];
}
