/*
 * Assembles the chapter on meeting clients in person, as fixed data that is ready once the module
 * has loaded. It moves from the places where people meet, through the course of a booking, to
 * longer and shared work, and closes with the way home. Metadata and text travel in one object,
 * with each section call supplying one entry of the array. The crisis card is the section about a
 * client who will not leave, and it stands second to last, so it has to be found by its flag and
 * not by its position. Several bodies share one running thread, the check-in, which is started,
 * extended and ended in different sections.
 */
import { type HandbookDocument, section } from '../document.ts';

/**
 * Change the check-in advice in all its places together. It starts before setting off, with the
 * address in it; extra time is added when a booking grows; an overnight gets a new one each time;
 * and the reader ends it once home, because one that runs out alarms the three people. If an hour
 * becomes two and the added time is left out, they are alarmed while the booking is still going
 * on. The number 999 is plain text in the section on drinks and in the crisis card, so a text for
 * another country needs both edited. Step order carries meaning too: the street is given first,
 * the house number only after the client has rung.
 */
export const escorts: HandbookDocument = {
  id: 'the-escort-code',
  title: 'The Escort Code',
  role: 'chapter',
  chapter: 1,
  tagline: 'Doors, hotels, and the way home.',
  summary: 'Meeting in person',
  accent: '#e4566e',
  version: 3,
  contentVersion: '2026-11',
  sections: [
    section(
      'Your place',
      'When clients come to you',
      'Prepare a room that works for you and says nothing about you.',
      `
In your own place you know the light switches and the neighbours. The price for that is that somebody learns an address.

#### Before the first client of the day

- Put away letters, photographs, keys and anything with a name on it.
- Keep a clear way from the bed to the door, and let yours be the shorter one.
- Put your phone where you can reach it without crossing the room.
- Leave a light and some music on in another room. A flat that sounds lived in is safer than an empty one.

### The address in two halves

Give the street first. Give the number when they stand in it and have rung you. You see who is coming, and somebody who only wanted the address does not get one.

> [!RULE] Nobody gets in whom you have not seen through the door first, and nobody brings a friend.

*If you share a flat for work, ask a local sex workers' organisation how that is seen where you live. In some places it changes your legal position.*
`,
    ),
    section(
      'Their place',
      'Going to somebody else',
      'What to find out before you set off, and what to look at when you arrive.',
      `
At a client's home you are on ground that they know. Even the scales before you leave yours.

1. Look at the address on a map, also from the street.
2. Ring the client once more and have them say the address themselves.
3. Start a check-in and put the address in it.
4. Tell one of your three people when you expect to be out.

#### At the door

Look past the client into the room. More shoes than feet, a television that goes off in a hurry, a dog that nobody mentioned: ask, and listen to how the question is taken.

> **You can turn round at the door. You can also turn round in the hall.**

Keep your shoes on until the money is settled, and leave your coat where you can take it in passing. Nobody has ever minded a coat on a chair.
`,
    ),
    section(
      'Hotels',
      'Lobbies, lifts and key cards',
      'Why hotels are often the safer choice, and how to make them easy.',
      `
A hotel has cameras, staff and neighbours behind thin walls. That is why many of us prefer one.

- Ask for the name of the hotel and the **room number**, and have reception put you through to that room. If that does not work, do not go up.
- Dress for the lobby and walk as if you had slept there.
- Know whether the lift needs a card. If it does, the client comes down to meet you.
- Notice the stairs on your way in.

> [!TIP] Tell the client that your colleague is waiting in the bar. Then text your colleague, wherever they really are.

#### If staff stop you

Stay friendly and short. You are visiting a guest. If they want you to leave, leave: an argument in a lobby costs you more than the evening did.

> *The best hotel is the one where reception has seen you smile.*
`,
    ),
    section(
      'The first ten minutes',
      'Set the tone, then relax',
      'Money, names, limits: a short routine for every beginning.',
      `
Do the same things in the same order every time. A routine leaves your head free for the person in front of you.

1. Greet them, and look around while you take your time with your coat.
2. Settle the money.
3. Send your "I'm here" message in front of them. *"My friend worries, it's sweet."*
4. Say what the time includes and ask what they had in mind.
5. Suggest a shower. It gives you a minute to look at the room.

> [!RULE] Your limits are said in the first ten minutes, in a normal voice, with your clothes on.

A client who hears a limit and says "of course" has made the rest of the evening easier for both of you. A client who hears it and bargains has done you a favour, too: you still have your coat.
`,
    ),
    section(
      'Keeping time',
      'How an hour stays an hour',
      'Beginnings, endings and extensions that do not turn into discussions.',
      `
Time is what you sell, so be the one who keeps it.

Set an alarm on your phone for ten minutes before the end, and let it ring. "That's us, ten minutes" sounds kind when a phone has said it first.

#### If they want longer

- Decide whether *you* want to. A next booking, hunger and a bad feeling are all good reasons to say no.
- Take the money for the extra time before it begins.
- Add the time to your check-in, so that nobody worries and nobody comes running.

### If they pretend not to hear the alarm

Get dressed while you talk. People argue with sentences, and rarely with somebody who is putting on shoes.

> The last ten minutes belong to you.
`,
    ),
    section(
      'Drinks',
      'What you drink, and who poured it',
      'Simple habits against spiked drinks and against one glass too many.',
      `
Drink what you opened, and stop drinking what you left alone. That is nearly the whole section.

- Bring a bottle of your own, and say that you are on medication if anybody insists.
- Watch the pouring, not the label.
- One glass changes how quickly you notice things. Decide beforehand whether you can afford that tonight.

> [!WARNING] If you suddenly feel far drunker than you should, do not wait to see whether it passes. Get to other people, call one of your three or 999, and say: "I think I've been drugged."

#### The same goes for smoke and powder

You do not know what is in it, how strong it is, or how it mixes with what you took earlier. A client who needs you to be high wants something that you would refuse sober.
`,
    ),
    section(
      'Overnights',
      'Sleeping next to a stranger',
      'Long bookings need breaks, a door and a plan for breakfast.',
      `
An overnight is not eight single hours. You have to eat, sleep and wash in it, and the price and the rules have to say so.

#### Agree on beforehand

- When you sleep, and that sleep means sleep
- Whether you have a room, or at least a bathroom, to yourself
- What is eaten, and who pays for it
- How you get home, and when

Check in with your people **more often** than on short bookings, not less: before dinner, before sleep, in the morning. Start a new check-in each time.

> [!TIP] Take only overnights with people you have met for a shorter time first.

*Keep your bag packed. It is tidy, it is polite, and it is ready.*
`,
    ),
    section(
      'On tour',
      'Working in another town',
      'Rooms, routes and friends in places where you know nobody.',
      `
A tour can bring in a month's money in a week. It also takes away what keeps you safe at home: your people, your streets and your bed.

1. Ask colleagues who know the town which areas and hotels to choose.
2. Book a room with reception and a door that locks properly.
3. Look up where the nearest clinic and the nearest sex workers' organisation are **before** you need either.
4. Check numbers in Caveo as always. People who are reported in one town drive to others.
5. Plan half days off. Tired people skip the screening.

If you cross a border, find out what the law says there about your work and about your stay. The same evening can be legal on one side of a river and not on the other.

> *Travel with one suitcase fewer and one phone charger more.*
`,
    ),
    section(
      'Working with others',
      'Duos, drivers and shared rooms',
      'How to share work without sharing trouble.',
      `
A second pair of eyes is worth a lot. Make sure that it looks the same way as yours.

#### Before a duo

- Agree on price, limits and the sign for "we leave now".
- Decide who talks about money.
- If one of you goes, both of you go.

### Drivers and helpers

Pay a driver as a driver, at a fixed price. Somebody who takes a share of what you earn, keeps your papers, or decides whom you see is not helping you.

> [!WARNING] If somebody takes your money, your passport or your phone, or if you are not free to stop, that is a crime against you, wherever you come from and whatever your papers say. There are organisations that help people out of this, and you can ring them without giving your name.

> **Nobody owns your diary but you.**
`,
    ),
    section(
      'When they will not leave',
      'Ending it at your own door',
      'Calm words, a clear way out, and when to call.',
      `
It is your place and the time is over. You do not have to win an argument, you only have to get a door between the two of you.

1. Say it once, plainly: **"The booking is over. Please go now."**
2. Stand up, open the door, and stay on the side from which you can leave.
3. Take your phone in your hand and ring one of your three people. Let the client hear it.
4. If they still stay, go out yourself, to a neighbour or into a shop, and call 999.

> [!RULE] Things can be replaced. Leave them the flat for ten minutes and let the police give it back.

#### Afterwards

Change whatever they could have copied or taken: a key, a code, a card. Report the number in Caveo while you remember the details.
`,
      { isCrisisCard: true },
    ),
    section(
      'After a booking',
      'The walk home counts, too',
      'End the check-in, write your notes, look after yourself.',
      `
The booking is over when you are home, not when the door has closed.

- Look back once before you turn into your own street. If somebody is behind you, walk on to a place with people.
- End your check-in yourself. If it runs out, three people get out of bed.
- Write two lines about the client: what was good, what was odd, whether you would go again.

#### Good clients deserve a note as well

A green flag in Caveo helps a colleague to say yes to somebody decent. It takes a minute.

> The kindest thing you can do for a stranger in this trade is to write down a number.

*Then eat something warm, and leave the phone in another room.*
`,
    ),
  ],
};
