/*
 * Holds the chapter on kink and domination as one typed object whose sections are made by calls at
 * load time. The order follows a session: role and agreement first, then safewords, technique and
 * risks, then cleaning and aftercare, with money and the studio behind them. The crisis card comes
 * last and relies on what earlier sections have set up. Its first step is to cut the rope, which
 * works because the section on ropes has already put safety scissors within reach.
 */
import { type HandbookDocument, section } from '../document.ts';

/**
 * Some rules are repeated on purpose-sized scraps of text, so a change to one has to be carried to
 * the others: keeping off the neck stands under ropes, under breath, and in the sample answer
 * about negotiating. Numbered lists are sequences wherever the text gives a reason, as with
 * washing before disinfecting, since dirt shields germs from the spray. A callout needs its
 * marker, such as [!RULE] or [!WARNING], straight after the quote sign; a quote line without one
 * is an ordinary Markdown quotation, and both kinds occur here. Bodies may open directly with a
 * list, as the crisis card does, because the newline after the backtick puts item 1 on its own
 * line.
 */
export const playrooms: HandbookDocument = {
  id: 'the-playroom-code',
  title: 'The Playroom Code',
  role: 'chapter',
  chapter: 4,
  tagline: 'Somebody has to stay sober, and it is you.',
  summary: 'Kink and domination',
  accent: '#3ec9b0',
  version: 2,
  contentVersion: '2026-08',
  sections: [
    section(
      'Your role',
      'The one who holds the rope',
      'Responsibility, skill, and why confidence is not enough.',
      `
In a playroom you do things with people that would frighten a passer-by. What turns them into something good is that everybody agreed, that you know how, and that you can stop.

#### Offer only what

- you have learned from somebody who knew how
- you have felt on your own skin where that is possible
- you can undo in seconds

> *"I don't do that" sounds more dominant than a trick you are not sure of.*

Keep learning. Go to workshops, watch colleagues, and ask them what went wrong when they were new. They will tell you, because somebody told them.

> [!RULE] You may decide everything in the scene except whether the scene goes on. Both of you decide that.
`,
    ),
    section(
      'Talking first',
      'Negotiate with your clothes on',
      'What to ask, so that nobody has to guess later.',
      `
Talk before the session, when nobody is kneeling yet. People agree to far too much on their knees.

#### Ask about

1. What they want to **feel**, not only what they want done
2. What must not happen
3. Injuries, medicines, a heart that has made trouble, fear of small rooms
4. Marks: may there be any, and who will see them tomorrow?
5. How they go quiet when something is wrong

Then say what you do not do, and what the session costs.

> [!TIP] Repeat their answer in your own words. "So: no marks, nothing around the neck, and you want to be told what to do." They nod, or they correct you. Both are useful.
`,
    ),
    section(
      'Safewords',
      'A word that always works',
      'Traffic lights, hand signs, and what to do when you hear one.',
      `
"No" and "stop" can be part of the game. The safeword never is.

Many people use the colours of a traffic light:

- *Green*: go on, this is good.
- *Yellow*: less, slower, or something else.
- *Red*: stop everything.

#### If the mouth is not free

Give them something to hold. When it falls, you stop. Or agree on three taps, anywhere, with any hand.

> **Red means stop now, untie, and ask. It does not mean "just one more".**

You have a safeword, too. Use it when a client goes further than agreed, when you are tired, or when you have lost the thread.

> [!RULE] Thank everybody who uses it. Somebody who is thanked will use it in time again.
`,
    ),
    section(
      'Ropes and cuffs',
      'Never tie what you cannot untie',
      'Hands, nerves, scissors, and staying in the room.',
      `
1. Safety scissors lie within your reach, always in the same place.
2. Keep ropes and cuffs off the neck, and off the inside of elbows and knees.
3. Feel the hands every few minutes. Cold, blue or numb means: off, now.
4. Change the position before it hurts, not after.
5. **Never leave the room.** Not for the door, not for the phone, not "for the effect".

> [!WARNING] Numbness and a hand that does not close properly can be a nerve. Untie at once, and send them to a doctor if it is not better soon.

#### Keys

Have two keys for every lock, in two places. Try the lock before you put anybody into it.

*Do not let yourself be tied up by a client. Somebody who is tied up cannot leave.*
`,
    ),
    section(
      'Breath and blood',
      'What we leave alone',
      'Some risks cannot be made small by experience.',
      `
Some wishes are common and still a bad idea. You will be asked for them by people who have done them "a hundred times".

> [!WARNING] There is no safe way to take somebody's breath or to press on their neck. People have died of it with experienced partners, without warning, and some of them hours later.

#### Say no to

- anything around or on the neck
- bags, masks or gags that close both mouth and nose
- needles and blades without training and sterile material
- play with somebody who is drunk or high

### How to say it

You can keep the picture and leave out the danger: a hand that rests on the collarbone, a voice that gives permission to breathe. Fear is made in the head. That is your actual craft.

> I would rather disappoint you than carry you out.
`,
    ),
    section(
      'Clean tools',
      'What touches one, touches the next',
      'Leather, metal, silicone: how to clean, what to throw away.',
      `
- **Metal, glass and solid silicone** can be washed hot and disinfected.
- **Leather, rope and wood** cannot be made properly clean. Keep a set for each regular client, or cover it.
- **Whatever has touched blood** and cannot be sterilised goes into the bin.
- Use a fresh cover for each person, and fresh gloves for each part of the body.

#### After each session

1. Wash first, disinfect afterwards. Dirt protects germs from the spray.
2. Give the spray as long as its label says.
3. Let everything dry before it goes into a drawer.

> [!TIP] Clean while they take a shower. It is done when they leave, and they see that you care.
`,
    ),
    section(
      'Aftercare',
      'Bring everybody home',
      'The quarter of an hour that belongs to every session.',
      `
After strong feelings, body and mood can drop, sometimes only on the next day. Plan time for it, and put that time into the price.

#### For them

- A blanket, water, something sweet
- A few calm sentences: it is over, it was good, you are safe
- A look at the skin, and a word about what to do with the marks

#### For you

You have been watching, deciding and holding back for an hour. Sit down. Eat. Write to a colleague.

> *Nobody should go down the stairs while they are still floating.*

A short message on the next day is kind, and it is also useful: you hear early if something was not right.
`,
    ),
    section(
      'Money and power',
      'Games about money',
      'Presents, tributes and debts, without becoming part of a disaster.',
      `
Some clients want to feel that you take everything. Make sure that you do not.

- Set a limit together, in numbers, **before** the game begins.
- Take no passwords, no cards and no documents, even if they beg.
- Threaten nobody with their family or their employer, not even as a game. In writing it looks exactly like blackmail.
- If they write "I'm ruined" outside the game, stop the game and ask.

> [!RULE] What somebody signs on their knees does not count, neither for them nor for you.

A client who still pays the rent next year is better for both of you. And you will sleep in your own bed without listening for the bell.
`,
    ),
    section(
      'Your studio',
      'Renting a room for work',
      'Neighbours, exits, and what a good studio has.',
      `
Look at a studio as if you had to leave it in the dark.

1. Two ways out, or one that nobody can stand in
2. Doors that open from the inside without a key
3. An alarm, or a second person in the house
4. A bathroom that can be cleaned and is
5. Furniture that carries a moving adult, with screws that somebody checks

Ask who else works there and whom they let in. Ask colleagues how the owner behaves when something goes wrong.

#### Working alone

Let somebody ring you at a fixed time and talk to them in front of the client. It does not spoil the scene. *"My assistant"* sounds very grand.
`,
    ),
    section(
      'When a scene goes wrong',
      'Stop, free, look, call',
      'Fainting, panic, injuries: the first minutes.',
      `
1. **Stop and free them.** Cut the rope; rope is cheap.
2. **Lay them down.** If they have fainted but breathe normally, roll them on to their side.
3. **Call 999** if they do not breathe normally, do not wake up at once, have hit their head, or have pain in the chest. Put the phone on loudspeaker and do what you are told.
4. **Stay with them**, and say what happened. The people on the phone need to know what you did, and they have heard it before.

> [!WARNING] If somebody does not breathe normally, every minute counts. Call first, clean up never.

### If it is panic

Light on, mask off, your normal voice. Say where they are and who you are. Breathe slowly and let them copy you.

> **No secret is worth a life, neither yours nor theirs.**
`,
      { isCrisisCard: true },
    ),
  ],
};
