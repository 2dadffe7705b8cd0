/*
 * Holds the handbook's foundation, the general advice that the chapters build on. Like them it is
 * plain data, put together at load time by `section`, which trims each body and adds a mark only
 * where one is passed. The order carries meaning: the first section explains how to read the
 * handbook, the one about three people comes before the later sections that rely on them, and the
 * last one says goodbye to the reader. One section near the end, about the minute of danger
 * itself, is marked as a crisis card.
 */
import { type HandbookDocument, section } from '../document.ts';

/**
 * The crisis mark sits on the eleventh of thirteen sections, so it has to be found by its flag and
 * not by its place; the other sections lack the key altogether and do not hold false. The texts
 * also make statements that must stay true elsewhere: six documents, five codes, a crisis card at
 * the foot of the library, a section about blackmail in another document, an alarm bar that is
 * held down. A change to any of these needs an edit here. The number 999 stands in this document
 * and in the chapter on regulars.
 */
export const basics: HandbookDocument = {
  id: 'the-basics',
  title: 'The Basics',
  role: 'foundation',
  chapter: 0,
  tagline: 'What everybody in this work wishes they had been told first.',
  summary: 'Rules, money, privacy',
  accent: '#e8b34b',
  version: 4,
  contentVersion: '2026-11',
  sections: [
    section(
      'Start here',
      'How to use Dar Ozor',
      'What is in the six documents, and where to look first.',
      `
This handbook was put together from what people in the trade tell each other after the first bad evening. Nobody should need the bad evening to hear it.

Read **The Basics** once from beginning to end. It takes about as long as waiting for a late client. Then open the chapter about your own corner of the work, and leave the others for the day you change corners.

#### What you will find here

- Short sections, each about one decision
- Lists that you can follow while you are tired
- Boxes for what is worth remembering when you forget the rest

> [!RULE] Take what fits your work and leave what does not. You know your clients, your body and your street better than any page.

Everything you open is kept on this phone, so you can read it on a train, in a cellar bar or in a hotel with no signal.

*The crisis card is not part of your reading. It waits at the foot of the library, one tap away, and needs no connection.*
`,
    ),
    section(
      'Your rules',
      'Decide before you are asked',
      'Write down what you do, what you do not do, and what ends a booking.',
      `
A rule that you invent in front of a client is a negotiation. A rule that you brought with you is a fact.

Sit down when you are rested and write three short lists:

1. What I offer, and for how long.
2. What I never offer, whatever the money.
3. What ends a booking at once.

Keep the third list short enough to remember with your heart racing. Most people end up with something like *pushing after a no*, *drugs on the table* and *another person in the room*.

> **A no needs no reason.**

### When the rule meets the rent

There will be weeks in which the second list looks expensive. Talk to a colleague on those days, not to the client who is offering more. Rules that were bent once for money are asked about again by the same person, with the same money.

> [!TIP] Save your three lists as a note on your phone and read them before you go out. It takes less time than checking your lipstick.
`,
    ),
    section(
      'Screening',
      'Check before you say yes',
      'A few minutes of questions that keep most trouble away from the door.',
      `
Screening is not rude. A client who means well has been asked before and answers in two minutes. A client who argues about it has just told you what the evening would be like.

#### Ask for

- A name, and a phone number that you can ring back
- How they found you
- Where, when and for how long
- Somebody in the trade who has met them, if there is anyone

Then **ring the number**. A voice tells you more than twenty messages: whether they are drunk, whether somebody else is talking in the background, whether they can hear a no.

### Check the number in Caveo

Search it before you answer with a time. If colleagues have reported the number, read what they wrote and decide as if a friend had told you. If nothing comes up, it means that nobody has written anything. It does not mean that the client is safe.

> [!WARNING] "No reports" is not a recommendation. Keep your check-in running, also with a clean number.

*If you are tempted to skip the screening because the evening is slow, that is the evening to do it twice.*
`,
    ),
    section(
      'Your three people',
      'Somebody always knows where you are',
      'How to choose the people who get your alarm, and what to agree with them.',
      `
Everything in this app that can help you fast goes through three people. Choose them for how they behave at two in the morning, not for how much you like them at lunch.

#### A good third person

- answers the phone at night
- knows what you do and does not lecture
- can say an address clearly to the police
- is not usually on the same job as you

### Agree on three things

1. **What they do first.** Usually: ring you, and listen.
2. **What happens if you do not answer.** Who rings the police, and who comes.
3. **A code word.** Something you can say in front of a client, such as asking whether the cat has eaten.

> *The code word only works if both of you remember it. Say it out loud once a month.*

> [!TIP] Use the rehearsal in the safety part of the app together. People act faster when they have seen the screen before.

Tell them when you are home, too. People stop worrying about a phone that always goes quiet.
`,
    ),
    section(
      'First contact',
      'The first ten messages',
      'What to write, what to leave out, and when to stop answering.',
      `
Most bookings are decided in the first few messages, and most bad ones can be recognised there.

Keep a few answers ready and paste them. You will sound calm on the days when you are not, and you will not give away more than you meant to.

#### Leave out of messages

- Your home address, or anything that shows where you live
- Your legal name
- Details that a stranger could use against you if they were read aloud

### Signs that are worth a stop

- They write about what they want and never ask about you.
- The price is discussed again after it was settled.
- They will not speak on the phone.
- They know things about you that you never posted.

> People who hurry you are rarely in a hurry.

You owe nobody a long explanation. *"I don't think we're a fit, take care"* is a whole answer, and it is also the last one.
`,
    ),
    section(
      'Getting paid',
      'Money first, and out of sight',
      'Deposits, cash, transfers, and how to say it without making it awkward.',
      `
Settle the money before anything else happens. It is the one part of the evening that gets harder the longer you wait.

1. Say the price once, in writing, before the day.
2. Take a deposit when you travel or lose other work for it.
3. At the start, count what you were given, thank them, and put it away.

> [!RULE] Paid first, counted once, then out of sight. Not in the bag that lies open by the bed.

### Transfers and apps

A screenshot of a transfer is not money. Look into your own account. Some payments can be called back days later, and some services close accounts that they connect with sex work, so do not keep your savings in the place where you get paid.

#### If somebody does not pay

Leave first. Being owed money is not worth being alone with somebody who has decided not to pay it. Report the number afterwards, so that the next person knows.

*Getting robbed of a fee is not a business lesson that you had coming. It is something that was done to you.*
`,
    ),
    section(
      'Reading the room',
      'Leave while it is still easy',
      'The small signs, and the sentences that get you to the door.',
      `
Hardly anybody who got out early regrets it. Your body notices things before you have words for them: the second jacket in the hall, the locked balcony, the smile that stops when you look away.

#### In the first five minutes

- Where is the door, and does it open from the inside?
- Is there really only one person here?
- How drunk is everybody?
- Where is my phone?

### Sentences that open doors

- "My driver is downstairs, I just have to tell him I am fine."
- "I've left something in the car, back in a minute."
- "I'm not well. I'll send your money back tomorrow."

None of these has to be true. None of them has to be polite for longer than it takes to reach the street.

> **You are allowed to be wrong about somebody and leave anyway.**

> [!WARNING] Do not argue about whether your feeling is fair. Take your phone, your keys and your shoes, in that order, and let the rest go.
`,
    ),
    section(
      'Two names',
      'Keep your work and your life apart',
      'Names, phones, photos and accounts that do not lead home.',
      `
Privacy is not about shame. It is about choosing who gets to knock on your door.

#### Start with these

1. A working name that you have never used anywhere else.
2. A second number, and a separate mail address for everything that belongs to work.
3. Photos that exist only in your advertisements. A picture that also stands on a private profile connects the two with one search.
4. Contacts that are not shared with apps. Many apps suggest people to each other because a phone number stands in both address books.

### Look at yourself from outside

Once in a while, search for your working name, your number and your pictures. Ask a friend to do the same, because they will look in other places.

> [!TIP] Before you post a picture, look at the window, the mirror and the parcel on the table.

If somebody does find the connection, you have not failed. Tell your three people, change what can be changed, and read the section about blackmail in *The Creator Code*.
`,
    ),
    section(
      'Your body',
      'Health is part of the job',
      'Check-ups, protection, and what to do after an accident.',
      `
You would not drive a taxi without looking at the brakes. Find a clinic where you can say what you do without being looked at, and go regularly, also when nothing itches. Many sexual health services are free or cheap and do not ask for more than they need.

#### In your bag

- Condoms of your own, more than one kind, and lubricant that suits them
- Gloves and wipes
- Any medicine that you take, in its own box
- Water, and something to eat

### If protection fails or is removed

Stop. Call a clinic or an emergency department **the same day** and say exactly what happened: there are treatments against HIV and against pregnancy that only work when they are started early, and the earlier the better.

> [!WARNING] Somebody who removes protection without asking has not had an accident. You can end the booking, report the number, and report the person.

Pain, fever, or bleeding that does not stop belongs in front of a doctor, not in front of a search engine.
`,
    ),
    section(
      'Papers and tax',
      'Run it like the business it is',
      'Notes, receipts and a savings habit that carry you through quiet months.',
      `
Nobody teaches this part, and it decides how free you are in five years.

- Write down what came in and what went out, every working day. Two lines are enough.
- Keep the receipts for what you only buy for work.
- Put a fixed part of every payment into an account that you do not touch.
- Look for an accountant who has clients from the trade. Ask colleagues; they exist.

### The law where you are

Rules about sex work differ from country to country and sometimes from town to town: about working together, about advertising, about renting a room. They also change. Do not take them from a client, from a forum, or from this page. **Ask an organisation run by sex workers near you**, or a lawyer they recommend, before you sign anything.

> *A quiet month is not a verdict on you. It is a month.*

> [!TIP] Put the date of your yearly papers into the calendar today, a month earlier than necessary.
`,
    ),
    section(
      'When it goes wrong',
      'In the minute itself',
      'What counts while it is happening. The crisis card has the steps.',
      `
> [!WARNING] If you are in danger now, close this page and open the crisis card at the foot of the library. It is shorter.

Read this on a quiet day, so that it comes back to you on the other kind.

1. **Get out, or get something between you.** A closed door, a table, the length of a corridor.
2. **Make noise.** Trouble likes privacy.
3. **Hold the bar at the foot of this app.** Your three people get an alarm, and with it the address of the check-in that is running.
4. **Call 999 if you can.** You do not have to speak well, and you do not have to explain your work.

### Afterwards

Do not go home to an empty flat. Go where people are, or let somebody come. Drink water. Write down what you remember before you sleep, in any order.

> **What somebody did to you is theirs to carry.**

Whether you report it, to whom and when, is for you to decide. There are organisations that help you think about it without pushing you.
`,
      { isCrisisCard: true },
    ),
    section(
      'Who can help',
      'People who do this every day',
      'The kinds of support there are, and how to find them near you.',
      `
You do not have to know what you want before you ring. "Something happened, and I don't know what to do" is a good beginning.

#### What you need, and who has it

- **Somebody from the trade:** organisations run by sex workers. They know the law where you are, and the doctors who are kind. Many of them take reports in confidence and warn others without naming you.
- **Care after an assault:** sexual assault centres. They look after you first, and you can go there before you have decided about the police.
- **Help with pictures:** helplines for intimate images. They help to have them taken down.
- **A way out:** organisations against trafficking, if you are not free to stop.
- **Somebody to talk to tonight:** helplines that listen, at any hour, about anything.

> [!TIP] Look up the ones near you on a quiet day and save them under names that only you understand.

They help whatever you do for a living. If one of them makes you feel small, hang up and ring the next.
`,
    ),
    section(
      'Staying whole',
      'You are not only your work',
      'Rest, friends, and the signs that it is time for a break.',
      `
This work uses patience, warmth and attention, and none of the three grows back without rest.

#### Signs that you need a few days

- You feel nothing where there used to be a limit.
- You drink before bookings to get through the door.
- Everybody annoys you, also the kind ones.
- You have stopped answering friends.

### What helps

- One fixed day a week on which the working phone is off
- Somebody to talk to who knows what you do
- A thing that belongs only to you and earns nothing
- Sleep, in the dark, for as long as it takes

If you want to stop, or change to another corner of the trade, you do not have to do it in one jump. Put money aside, tell one person, and choose a date for thinking about it again.

> The work is something you do. It was never the whole of you.

*That is all of The Basics. The five codes go deeper; start with your own.*
`,
    ),
  ],
};
