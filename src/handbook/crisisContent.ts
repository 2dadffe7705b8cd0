export interface CrisisCard {
  id: string;
  /** How the menu names it; the heading of the card too, unless it has one of its own. */
  menu: string;
  title: string;
  steps: readonly string[];
}

/**
 * Part of the app, in English only, so that it is there without a connection and without a first download. Every line
 * is read by somebody in danger: a change of a step wants a lawyer's, a doctor's or a colleague's eye before it ships.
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
        'Shout as loud as you can, and bang on walls and doors.',
        'Get something between you: a door, a table, a bed.',
        'Move towards the way out, and leave your things behind.',
        "Call 999, and if you can't speak, press 55 and leave the line open.",
        'When you are out, go where there are people and call the person you trust.',
      ],
    },
    {
      id: 'drugged',
      menu: "I think I've been drugged",
      title: 'You think you have been drugged',
      steps: [
        'Act now, because it can get stronger fast.',
        'Call 999 or your check-in person, and say where you are first.',
        'Go to other people and ask them to stay with you.',
        'Do not go anywhere with the person you were with, and do not lie down alone.',
        'See a doctor today, even if you feel better: some drugs can only be found for a few hours.',
      ],
    },
    {
      id: 'robbed',
      menu: "I've been robbed or not paid",
      title: 'You have been robbed or not paid',
      steps: [
        'Do not fight for it: let them take it and leave.',
        'Get somewhere safe, then write down their face, clothes, number and car.',
        'Report it to the police, or in confidence through a support organisation in Dar Ozor.',
        'Report their number in Caveo, so that the next person is warned.',
      ],
    },
    {
      id: 'wontleave',
      menu: 'They will not leave',
      title: 'They will not leave',
      steps: [
        'Say it once, calmly: "The booking is over. Please go now."',
        'Keep your phone in your hand, and keep the way out free, for you and for them.',
        'Call your check-in person and say your code word.',
        'If they still stay, get out if you can, and call 999.',
      ],
    },
    {
      id: 'blackmail',
      menu: "I'm being blackmailed",
      title: 'You are being blackmailed',
      steps: [
        'Do not pay and do not do what they ask: it only brings the next demand.',
        'Take screenshots of the threats, the names and the accounts.',
        'Then block them everywhere, and do not answer again.',
        'Report it to the police and to the site they use.',
        'If they have intimate pictures of you, ask a helpline for intimate images to help you stop them.',
      ],
    },
    {
      id: 'arrested',
      menu: "I've been arrested",
      title: 'You have been arrested',
      steps: [
        'Give your name and address, and nothing else for now.',
        'Ask for the duty solicitor, which is free, and for an interpreter if you need one.',
        'Wait for the solicitor before you answer questions or sign anything.',
        'Working on your own is not in itself a crime in Britain, but leave that for the solicitor to say.',
      ],
    },
    {
      id: 'over',
      menu: "Something happened. It's over",
      title: 'Something happened, and it is over',
      steps: [
        'Do not stay alone: call someone you trust, or go where there are people.',
        'If you were assaulted, see a doctor today, before you wash if you can: some treatments must start early.',
        'Write down everything you remember, in any order, and keep the messages.',
        'When you are ready, report it to the police or in confidence, and flag the client in Caveo.',
        'Later, let a support organisation help you: you will find them in Dar Ozor.',
      ],
    },
  ],
};
