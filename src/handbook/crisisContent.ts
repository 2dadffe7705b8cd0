export interface CrisisCard {
  id: string;
  /** How the menu names it; the heading of the card too, unless it has one of its own. */
  menu: string;
  title: string;
  steps: readonly string[];
}

/**
 * Part of the app, in English only, so that it is there without a connection and without a first download. People read
 * it in danger, on small phones with enlarged letters: a step is short and begins with what to do. Legal and medical
 * lines are checked by an expert before they change.
 */
export const CrisisContent: {
  title: string;
  intro: string;
  call: string;
  silent: string;
  closing: string;
  cards: readonly CrisisCard[];
} = {
  title: 'When it is happening',
  intro: 'Tap what is happening. Do the steps in order. Do not read anything else first.',
  call: 'Call 999',
  silent: "Can't speak? Dial 999, then press 55.",
  closing: "What happened is not your fault, and reporting it makes it their problem instead of the next person's.",
  cards: [
    {
      id: 'violence',
      menu: 'Violence is happening now',
      title: 'Violence is happening now',
      steps: [
        'Shout, and bang on the walls.',
        'Put a door or a table between you and them.',
        'Get to the exit, and leave your things.',
        "Call 999, stay on the line, and press 55 if you can't speak.",
        'Once you are out, get to people and call someone you trust.',
      ],
    },
    {
      id: 'drugged',
      menu: "I think I've been drugged",
      title: 'You think you have been drugged',
      steps: [
        'Act now: it can get stronger in minutes.',
        'Call 999 or your check-in person, and say where you are.',
        'Get to other people and ask them to stay with you.',
        'Keep away from the person you were with.',
        'See a doctor today, even if you feel better, and ask for a test.',
      ],
    },
    {
      id: 'robbed',
      menu: "I've been robbed or not paid",
      title: 'You have been robbed or not paid',
      steps: [
        'Do not fight for it: get away from them.',
        'Once you are safe, write down their looks, number and car.',
        'Report it to the police, or in confidence to an organisation in Dar Ozor.',
        'Report their number in Caveo to warn the next person.',
      ],
    },
    {
      id: 'wontleave',
      menu: 'They will not leave',
      title: 'They will not leave',
      steps: [
        'Say calmly: "The booking is over. Please go now."',
        'Keep your phone in your hand and the way out free.',
        'Call your check-in person and say your code word.',
        'If they still stay, get out if you can, and call 999.',
      ],
    },
    {
      id: 'blackmail',
      menu: "I'm being blackmailed",
      title: 'You are being blackmailed',
      steps: [
        'Do not pay, and do not do what they ask.',
        'Take screenshots of the threats, names and accounts.',
        'Then block them everywhere, and do not answer again.',
        'Report it to the police and to the site they use.',
        'If they have intimate pictures, ask a helpline to help keep them offline.',
      ],
    },
    {
      id: 'arrested',
      menu: "I've been arrested",
      title: 'You have been arrested',
      steps: [
        'Give your name and address, and nothing more.',
        'Ask for the free duty solicitor, and an interpreter if you need one.',
        'Wait for the solicitor before you answer or sign anything.',
        'Working on your own is not in itself a crime in Britain: let the solicitor say so.',
      ],
    },
    {
      id: 'over',
      menu: "Something happened. It's over",
      title: 'Something happened, and it is over',
      steps: [
        'Do not stay alone: call someone you trust.',
        'If you were assaulted, see a doctor today, before you wash if you can.',
        'Write down all you remember, and keep the messages.',
        'When you are ready, report it to the police or in confidence, and flag the client in Caveo.',
        'Later, let one of the organisations in Dar Ozor help you.',
      ],
    },
  ],
};
