/*
 * Defines the chapter on dancing in clubs and at parties, a constant made of descriptive fields
 * and an ordered array of section results. Readers are taken from choosing a club, through its
 * terms and the work on the floor, to the journey home, and the array ends with the crisis card
 * for an attack at work. Only section is needed when the program runs; HandbookDocument is
 * imported as a type and vanishes once the code is compiled. The constant fixes the binding and
 * not the contents, so every importer shares the same object and would see a change made by
 * another.
 */
import { type HandbookDocument, section } from '../document.ts';

/**
 * The type annotation makes the compiler check this literal against HandbookDocument, so a missing
 * required field is reported here and not where the chapter is used. The compiler does not see
 * inside the bodies, and some sentences there depend on list order. Under house rules, "The last
 * question decides about tax" means item 5, whether the dancer is employed; a sixth question added
 * below it would turn that sentence towards the wrong one. The way home tells readers to hold the
 * bar at the foot of the app and call 999, so that wording has to follow the screen, and the
 * number appears again in the crisis card.
 */
export const stage: HandbookDocument = {
  id: 'the-stage-code',
  title: 'The Stage Code',
  role: 'chapter',
  chapter: 5,
  tagline: 'Loud music, bright lights, clear rules.',
  summary: 'Clubs and parties',
  accent: '#5aa9e6',
  version: 1,
  contentVersion: '2026-10',
  sections: [
    section(
      'Choosing a club',
      'Go as a guest first',
      'An evening at the bar tells you more than the interview.',
      `
Before you ask for work, buy a drink and watch for two hours.

#### Look at

- How the staff speak to the dancers when it gets busy
- Whether somebody watches the private area, and how quickly they come
- How people look when they go home
- What happens to a guest who grabs

Then talk to a dancer, not to the manager. Ask what she pays to work there and what she took home on her worst night.

> *A good club throws out a bad guest on a bad night, too.*

> [!TIP] Put two clubs on your list, not one. You negotiate better when there is another door.
`,
    ),
    section(
      'House rules',
      'Fees, fines and the small print',
      'What to ask before the first shift.',
      `
Ask these questions before you dance, and write down the answers:

1. What do I pay for a shift, and is it the same on a quiet night?
2. What share do you keep of a private dance?
3. Which fines are there, and who decides about them?
4. Can I choose my days, and can I leave early?
5. Am I employed, or do I work for myself?

The last question decides about tax, sick days and insurance. What the club calls it and what it is can be two different things; an accountant or a union can tell you.

> [!RULE] Sign nothing on the evening itself. A contract that is gone tomorrow was not a good one.

Keep the receipt for every fee that you pay. It is money you spent for work.
`,
    ),
    section(
      'On the floor',
      'You choose your guests',
      'Reading tables, saying no, and working with colleagues.',
      `
The floor is a conversation with forty people. Most of them only want to be seen for a moment.

- Sit down only where you have been invited, and only for one song without money.
- Say the price and the rules before you stand up together.
- Leave groups in which one person is being pushed by the others.
- Let colleagues know about hands, fake notes and bad manners. They will do the same for you.

> **Nobody has paid to touch you unless you sold exactly that.**

#### A no with a smile

"I'm saving my legs for the stage." "Ask me again after midnight." Then walk. A no that keeps moving is hard to discuss.
`,
    ),
    section(
      'Private dances',
      'Behind the curtain',
      'Money, time, touch and the person at the door.',
      `
In the private area you earn most and you are seen least. So set it up before the curtain closes.

1. Say price, length and rules, also when the guest says that they know them.
2. Take the money first.
3. Tell the person at the door how long it takes.
4. Sit so that you can see the way out and the guest's hands.

> [!WARNING] If a guest holds you, stand up and go to the light. Do not finish the song first.

#### If they say "everybody else does it"

It is the oldest sentence in the room, and it is usually not true. Even if it were: this is your dance.
`,
    ),
    section(
      'Drinks and powder',
      'Getting through the night',
      'How to sell drinks without drinking them.',
      `
Many clubs live on what dancers get guests to order. Your liver does not have to be part of the business.

- Ask the bar for a drink of your own that looks like the real one. Every good bar has it.
- Leave full glasses behind when you change tables, and never go back to them.
- Eat before the shift and in the middle of it.
- Put your phone, your keys and your money for the taxi where you can find them in any condition.

> [!TIP] Two dancers, one promise: neither goes home without the other having seen her leave.

*If you need something to get on to the stage, it is not about the stage any more. Talk to somebody who does not work there.*
`,
    ),
    section(
      'Your body at work',
      'Knees, backs and eight-inch heels',
      'Train for it, warm up, and get injuries looked at.',
      `
You are an athlete with worse shoes.

#### Before the shift

1. Ten minutes of warming up, also when you are late
2. Look at the pole: is it dry, is it firm, who cleaned it?
3. Flat shoes for the way to the stage and back

#### After the shift

- Stretch what hurts, cool what is swollen.
- Change out of wet clothes at once.
- Drink water until you are bored by it.

> Pain that is still there after three days is an appointment, not a weakness.

Strength training on two days a week protects you better than any bandage. Ask older dancers who treats them; they know the good hands in town.
`,
    ),
    section(
      'Private parties',
      'Stag nights, yachts and living rooms',
      'How to take a party booking so that it stays one.',
      `
At a party you are alone among people who know each other. Take it only with a plan.

1. Speak to the person who pays, not to the friend of a friend.
2. Ask how many people will be there, what has been promised to them, and who stays sober.
3. Take a deposit, and the rest on arrival.
4. Do not go alone. A driver who waits inside costs less than a bad night.
5. Start a check-in, and put the address in it.

> [!RULE] One person from the party is responsible for all the others. You tell them so at the door, with their name.

If there are more people than agreed, or if somebody locks a door, you are finished. The deposit stays with you.
`,
    ),
    section(
      'The way home',
      'Cash, heels and four in the morning',
      'The most dangerous hundred metres of the night.',
      `
People who have watched you earn all evening know that you have money on you.

- Let staff walk you to the car. In a good club that is normal.
- Change your clothes, and leave the glitter at work.
- Order your taxi from inside, and check the number plate before you get in.
- Do not leave at the same minute as your best guest.

> [!TIP] Run a check-in for the journey. When you have locked your own door, end it.

#### If somebody follows you

Do not lead them home. Go where people are: a petrol station, a hotel, a hospital entrance. Hold the bar at the foot of the app and call 999.
`,
    ),
    section('Festivals and tours', 'Dancing abroad', 'Contracts, papers and rooms in other countries.', '', {
      placeholder: true,
    }),
    section(
      'If you are attacked at work',
      'Light, people, proof',
      'What to do when a guest, a colleague or the boss hurts you.',
      `
1. **Go where it is bright and full.** The bar, the changing room, the street.
2. **Tell one person by name:** "Sam, stay with me. Don't let him near me."
3. **Call 999** if you are hurt or if they are still there. The club may not like it. That is not your problem.
4. **Ask for the recordings today.** Cameras are often wiped after a short time. Have the club say in writing that it keeps them.
5. **See a doctor**, and let them write down what they see.

> [!WARNING] If it was somebody who decides about your shifts, do not discuss it with them alone. Take a colleague, a union or an organisation with you.

You can change clubs, and you can report it without changing clubs. Neither has to be decided tonight.

> **It was not your outfit, your dance or your job.**
`,
      { isCrisisCard: true },
    ),
  ],
};
