/*
 * Builds one handbook chapter as a single exported constant: ten sections for people who sell
 * pictures, films and live shows, running from the first upload to threats of blackmail. The
 * section calls run while the module loads, and their results land in the array in the order
 * written, which is the chapter's own order. Each call passes a title, two short lines and a long
 * Markdown body, and the last adds an options object that marks it as the crisis card. The bodies
 * lean on each other in words alone: the one on stolen pictures sends the reader on to the section
 * about blackmail, so both have to stay.
 */
import { type HandbookDocument, section } from '../document.ts';

/**
 * The bodies are template literals, so line breaks and leading spaces are part of the text. They
 * sit at the left margin because Markdown takes four spaces of indent for a code block; lining
 * them up with the calls would spoil the lists and headings. A backtick or a dollar sign with an
 * open brace needs escaping. Keep the order of the blackmail steps: screenshots are step 2 and
 * blocking is step 3, which agrees with the advice on subscribers to save the chat before
 * blocking. "Before you start" is a heading in two sections, so heading text alone does not
 * identify a place here.
 */
export const creators: HandbookDocument = {
  id: 'the-creator-code',
  title: 'The Creator Code',
  role: 'chapter',
  chapter: 3,
  tagline: 'What is online stays in your hands as long as you plan for it.',
  summary: 'Pictures, films, live',
  accent: '#a78bfa',
  version: 5,
  contentVersion: '2026-12',
  sections: [
    section(
      'Before you post',
      'The picture outlives the mood',
      'Questions to answer once, before the first upload.',
      `
You can delete a post. You cannot delete the copy that somebody made of it. Decide with that in mind, and then stop worrying about it every day.

#### Ask yourself

- Who must never see this, and what would I do if they did?
- Would I mind if it still existed in ten years?
- Do I show my face, my tattoos, my voice?

There is no right answer. There are people who show everything and sleep well, and people who have paid the rent for years with a mouth and two hands.

> [!RULE] You can show more later. You can never show less.

*Start with what feels easy. The first month is for learning the light, not for your boldest idea.*
`,
    ),
    section(
      'What the picture gives away',
      'Windows, mirrors and hidden data',
      'How strangers find out where a photograph was taken, and how to stop them.',
      `
People who search for you have time. They look at the skyline, at the plug socket and at the parcel.

1. Close the curtains, or film towards a wall.
2. Take letters, certificates and school photographs out of the room.
3. Switch off the location in your camera. Photographs can carry the place where they were taken.
4. Listen to your film once **without looking**: church bells, announcements and names called through the wall are all on it.
5. Post when you have left, never while you are there.

> [!TIP] Send yourself the finished picture and try to find out where it was taken. Give yourself ten minutes, as a stranger would.

#### Tattoos and birthmarks

They connect two accounts faster than a face does. Cover them, move them out of the frame, or decide that you do not mind.
`,
    ),
    section(
      'Filming with others',
      'Consent on paper, before the camera',
      'Papers, limits and what happens to the files.',
      `
A film with two people in it belongs to two lives.

#### Before you start

- See each other's identity papers, and **be sure that everybody is an adult**. Platforms ask for proof, and so should you.
- Write down what is filmed, where it is published, and who earns what.
- Agree on what happens if one of you wants it taken down.
- Show each other a recent test result, and talk about protection.

### While you film

Anybody can stop, at any moment, without a reason. Stopping does not cost anybody their fee.

> **Consent to the scene is not consent to the upload. Ask for both.**

Keep the signed page and the raw film together in a place that only you can open. If a platform ever asks, you answer in a minute and not in a week.
`,
    ),
    section(
      'Platforms',
      'Somebody else owns the shop',
      'Rules, payments and why you need more than one place.',
      `
A platform can change its rules on a Tuesday. Build your work so that a Tuesday does not ruin you.

- Be on at least two, with the same name.
- Collect the addresses of people who want to hear from you, with their permission.
- Take your money out regularly. What lies in a platform's account is not yet yours.
- Read what the contract says about **your** pictures: who may use them, where, and after you have left.

#### Agencies and managers

Some are worth their share. Be careful with anybody who wants your passwords, chats in your name without telling you what they write, or holds a contract that you cannot end.

> [!WARNING] Never give the password of the mail address behind your accounts to anybody. Whoever has it owns all of them.
`,
    ),
    section(
      'Locks and keys',
      'Passwords, codes and old phones',
      'An hour of work that keeps your accounts yours.',
      `
Most accounts are not hacked. They are opened with a password that was the same somewhere else.

1. Use a password manager, and let it invent every password.
2. Switch on the second step at sign-in, with an app rather than a text message where you can choose.
3. Write the recovery codes on paper, and keep them where you keep your passport.
4. Look at the list of signed-in devices once a month, and sign out what you do not know.
5. Wipe an old phone before you sell it.

> [!TIP] The answer to "your mother's maiden name" does not have to be true. It has to be in your password manager.

*Somebody who writes to you as "the support team" and asks for a code is not the support team.*
`,
    ),
    section(
      'Subscribers',
      'Friendly is not available',
      'How to be warm with hundreds of people and still have an evening.',
      `
People pay for a picture and stay for the feeling of being known. You can give that feeling without giving yourself away.

#### House rules that you can pin

- When you answer, and when you do not
- What you do not do, in one line
- That insults end the conversation, and that the money stays with you

### Custom requests

Say what it costs, take the money first, and describe back to them what you are going to make. Decline whatever would connect you with your private name: no "say my name and your street", no objects from home.

> You can be somebody's favourite person and still be offline.

If one of them begins to worry you, save the chat before you block the account. You may want the dates later.
`,
    ),
    section(
      'Stolen pictures',
      'When your work turns up elsewhere',
      'Find it, prove it, have it taken down.',
      `
It happens to nearly everybody, and it is tedious rather than hopeless.

1. Take a screenshot with the address and the date in it.
2. Write to the site: you made this, you did not allow it, take it down. Many sites have a form for it.
3. Ask the search engines to remove the result. They have forms as well.
4. Note it in a list, and look again in a month.

#### Make it easier next time

- A small mark with your name **on** your body in the picture, not in the corner
- A slightly different mark for each big buyer, so that you know who passed it on

> [!TIP] Do this on one fixed day a month, with music and with company. Every day is too often.

*If it is private material that you never sold, or if somebody threatens to publish it, go on to the section about blackmail.*
`,
    ),
    section(
      'Going live',
      'Live shows without surprises',
      'A room, a list and a hand near the button.',
      `
Live, nobody cuts out the doorbell.

#### Before you start

- Water, a towel, a light that does not blind you
- Phone on silent, notifications off, other people in the house warned
- A list of what you do today and what it costs, where you can see it

### While you are on

Let somebody you trust keep order in the chat. They delete, they block, and you go on smiling.

> [!RULE] If your real name, your street or your family is named in the chat, end the show. Save the chat, then tell your three people.

Have one sentence ready for the end, and one for an early end. "My connection is awful today, see you tomorrow" has saved many evenings.
`,
    ),
    section(
      'Rest',
      'The feed does not get tired',
      'Plan breaks before you need them.',
      `
Numbers that move every minute are hard to leave alone. They were built like that.

- Make more on good days and keep it for the others.
- Look at the statistics on one day a week.
- Keep one room, or one chair, in which you never film.
- Follow a few people who do not post about work.

> *A quiet week costs you some followers. A burnt-out year costs you all of them.*

Comments can be cruel, and they arrive on the same screen as your friends. Ask somebody to read them for you, or do not read them. You do not owe strangers your attention because they wrote in capital letters.

*If you catch yourself planning a scene that you do not want to do, because the last one went well: that is the day for a break.*
`,
    ),
    section(
      'Blackmail',
      'Somebody threatens to show it',
      'Do not pay, do not delete, do not stay alone with it.',
      `
They want you to be quick and ashamed. Be slow, and tell somebody.

1. **Do not pay and do not do what they ask.** Paying tells them that it works.
2. **Take screenshots** of the threat, the account, the addresses and any payment details.
3. **Then** block them, everywhere.
4. **Report it** to the platform and to the police. Threatening to publish intimate pictures is a crime in many countries, also when you make such pictures for a living.
5. **Ask a helpline for intimate images** for help. Some can keep a picture from being uploaded without ever seeing it.

> [!WARNING] If somebody under 18 is in the picture, also if it is you from earlier, do not send it to anybody as proof. Tell the police or a child protection organisation at once; they know how to deal with it.

> **The shame belongs to the person who threatens you.**
`,
      { isCrisisCard: true },
    ),
  ],
};
