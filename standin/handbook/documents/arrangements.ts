/*
 * Holds one chapter of the handbook, on seeing the same client regularly for pay. It is built
 * once, when the module loads: each `section` call takes a label, a heading, a summary and a body,
 * trims the body and returns a plain object. The sections follow the course of an arrangement,
 * from the first meeting over terms, gifts and feelings to its end and to a person who will not
 * accept that end. Advice for that last case is the part marked as a crisis card.
 */
import { type HandbookDocument, section } from '../document.ts';

/**
 * Bodies start flush left because the trim in `section` removes white space only at the two ends;
 * an indent inside would stay in the text. So the first body begins with "In an arrangement",
 * without the line break after the backtick. A backtick or a dollar sign with a brace would need
 * escaping. Version 2 and '2026-09' are set by hand, and editing a body changes neither. The
 * opening section points to the one about feelings by its subject, and "your three people" is
 * explained in the foundation, so renaming either means looking here too.
 */
export const arrangements: HandbookDocument = {
  id: 'the-regulars-code',
  title: 'The Regulars Code',
  role: 'chapter',
  chapter: 2,
  tagline: 'The same person, again and again.',
  summary: 'Ongoing arrangements',
  accent: '#ff8fb1',
  version: 2,
  contentVersion: '2026-09',
  sections: [
    section(
      'What it is',
      'An arrangement is work with a memory',
      'What makes it different from bookings, and why that cuts both ways.',
      `
In an arrangement you see one person regularly and are paid for it regularly. There is less screening and more calm. There is also somebody who slowly learns your moods, your street and your sister's name.

#### It suits you if

- you like routine and conversation
- you can be warm on a day when you are not
- you notice when a favour is turning into a duty

> *They buy your time and your company. They do not buy a say in the rest.*

Treat it as work in the places where it is easiest to forget: dates in the calendar, money on the day, and a person who knows where you are.

*If it begins to feel like a relationship to only one of you, read the section about feelings before you read anything else.*
`,
    ),
    section(
      'The first meeting',
      'Coffee, daylight, other people',
      'Meet for an hour in public and promise nothing.',
      `
The first meeting is an interview, and you are the one who has a vacancy.

1. Choose a café that you know and where you can leave by yourself.
2. Come and go on your own. Do not be driven home.
3. Start a check-in, as with any stranger.
4. Talk about everyday things first. You will spend many hours on those.

#### Listen for

- How they speak about the last person they had an arrangement with
- Whether they ask questions or give speeches
- What happens in their face when you say "not that"

> [!TIP] Ask to be paid for this meeting as well. People who value your time do not find that strange.

Say nothing final at the table. "Let me sleep on it" is a good sentence, and how they take it is worth more than the coffee.
`,
    ),
    section(
      'The terms',
      'Say it out loud, then write it down',
      'Money, days, limits and the way out, on half a page.',
      `
Vague arrangements are always vague in the same direction, and it is not yours.

#### Half a page that answers

1. How often you meet, and for how long
2. What you are paid, **when**, and how
3. What is included and what is not
4. What happens when one of you cancels
5. How either of you ends it

It need not look like a contract. A message that says "so that we both remember" does the job.

> [!RULE] Paid at the beginning of the month or at the beginning of the evening, never at the end of either.

Look at the page together after two months. People change, prices rise, and it is easier to talk about a date in the calendar than about a bad feeling.
`,
    ),
    section(
      'Gifts',
      'What a present costs',
      'Which gifts are gifts, and which ones are strings.',
      `
A gift is yours when you can sell it, lose it or forget it at home without having to explain yourself.

#### Easy to take

- Things that you use up
- Things that you had wanted anyway
- Money in an envelope, with or without a ribbon

#### Think twice

- A phone or a laptop that somebody else has set up
- A flat with their name on the lease
- A bank card that belongs to them
- A loan, in whatever paper it is wrapped

> [!WARNING] A phone that was a present can show where you are and what you write. Set it up anew yourself, with your own account, before you use it.

> **Keep a door of your own, and pay for it yourself.**
`,
    ),
    section(
      'Your own life',
      'Leave some rooms closed',
      'How much to tell, how much to show, and when not to answer.',
      `
Somebody who sees you every week will ask about your week. You can be friendly without being an open book.

Have a small, true life ready to talk about: a film, a recipe, a neighbour with a trumpet. Keep your legal name, your family and your address out of it for as long as you can.

#### Messages between meetings

- Agree on the hours in which you write.
- Do not share your location "just for fun".
- Turn off the mark that shows when you were last online.

> You are not on call. You are on a date, on Thursdays.

*If they turn up somewhere by chance, and then by chance again, it is not chance. Tell your three people, and write down the dates.*
`,
    ),
    section(
      'Feelings',
      'When somebody falls in love',
      'Theirs, yours, and how to talk about it without losing your footing.',
      `
It happens, and it is nobody's fault. What matters is what the two of you do next.

### If it is them

Say what this is, kindly and once. "I like our evenings, and they are my work." Do not use their feelings to earn more: it works for a month, and then you are alone with somebody who has been hurt.

### If it is you

Talk to a friend before you talk to them. Would you still go if there were no money? Would they still come if you had a bad week, a cold and an opinion?

- Take a break of two weeks and look at what you miss.
- Do not give up your other income during that time.

> *Being looked after and being loved can feel the same in a warm car at night.*
`,
    ),
    section(
      'Other people',
      'Wives, friends and photographs',
      'What to do about their circle, and about pictures of the two of you.',
      `
You are a secret in somebody's life, or a story that they like to tell. Both can find you.

- Ask what they have told, and to whom.
- Meet no friends of theirs without knowing what the friends expect.
- Decide about photographs **before** the first one. "No faces" is a sentence that works at dinner, too.
- Keep your messages in an app whose chats disappear, and remember that a screen can always be photographed.

> [!TIP] If their partner rings you, say nothing, confirm nothing and hang up. It is not your conversation.

You have no duty to protect their secret with your safety. If you have to call for help, call for help, and let them explain it at home.
`,
    ),
    section(
      'Ending it',
      'A short goodbye',
      'How to stop so that it stays stopped.',
      `
End it in a message or in a café, in daylight, and not after an argument.

1. Tell one of your three people when you are going to do it.
2. Take your things out of their place beforehand, a few at a time.
3. Say it in two sentences: **that** it ends and **from when**.
4. Give no reason that they could repair.

> "This was our last month. I wish you well."

Do not stay friends for the first half year. It is hard on a good client, and it leaves a door open for a bad one.

#### Put some money aside for this day

An arrangement often pays a large part of the rent. With two months in your own account you end it when you want to, and not when you can.
`,
    ),
    section(
      'When they hold on',
      'Somebody does not accept the end',
      'Calls, visits, threats: what to do from the first day.',
      `
One sad message is human. Messages every day, a car in front of your house, or a call to your mother is something else, and it rarely stops by itself.

1. Say **once**, in writing: "Do not contact me again." Then never answer, not even with anger. Every answer teaches them how many calls it takes.
2. Keep everything: messages, numbers, dates, photographs of the car.
3. Tell your three people, and a neighbour you trust. Give them a picture.
4. Change what the other knows: locks, codes, shared accounts, your usual way home.
5. Report it. Stalking and threats are matters for the police, also when you took money.

> [!WARNING] If they stand at your door, do not open it to calm them down. Call 999.

> **You have already answered. The answer was no.**
`,
      { isCrisisCard: true },
    ),
  ],
};
