import type { GuideText } from '../text.ts';

export const en: GuideText = {
  title: 'How to use Kestrava',
  contents: 'Contents',
  sections: [
    {
      title: 'Your first minutes',
      lead: 'Welcome to Kestrava. One account, and everything you need for a safer working day.',
      steps: [
        'Sign in with your email address and your password.',
        'Set a PIN, or use your fingerprint or your face. The app asks for it when you have been away for a while.',
        'On the first page, tap a tile to open an app. Below the tiles you see whether an alarm or a check-in is running.',
      ],
      note: 'Screenshots are off on nearly every page, so that nothing of yours ends up in a photo album by accident.',
    },
    {
      title: 'The alarm',
      lead: 'In danger? Hold the bar at the foot of the screen. Your three people are told at once.',
      steps: [
        'Put a finger on the bar at the foot of the app and keep it there until the alarm has been sent.',
        'The next page shows who has been reached and who has answered.',
        'When you are safe, hold the button on that page to end the alarm.',
      ],
      note: 'Kestrava does not call the police for you. If you need them, call 999.',
    },
    {
      title: 'Your three',
      lead: 'Choose three colleagues you trust. Nobody else ever sees your alarm.',
      steps: [
        'Open "Your three" and send an invitation by username.',
        'Each of them has to accept before an alarm can reach them.',
        'Go through "How it works" once. After that, check-ins are open to you.',
      ],
    },
    {
      title: 'Check in on me',
      lead: 'Going to a booking? Start a check-in. If the time runs out, your three are told.',
      steps: [
        'Say who you are seeing, where, and for how long.',
        'Hold the button to start.',
        'Need longer? Add time. Finished? Hold "I\'m safe".',
      ],
      note: 'You get a reminder before the time runs out.',
    },
    {
      title: 'Check a number',
      lead: 'Before you say yes, search the number in Caveo. Others may have met this client before.',
      steps: [
        'Open Caveo and type a phone number, a username or an email address.',
        'Read what others have reported, and decide for yourself.',
        'Caveo can also check the numbers that have called or texted you lately. They are checked, not collected.',
      ],
      note: 'If nothing has been reported, it only means that nobody has written anything yet.',
    },
    {
      title: 'Red and green flags',
      lead: 'Had a bad client, or a good one? Leave a flag, and the next person knows.',
      steps: [
        'Choose red flag or green flag at the foot of Caveo.',
        'Write what happened, in your own words. Add a photo if it helps.',
        'You can add to your reports later, or ask for one to be withdrawn.',
      ],
      note: 'Other members never see who wrote a report.',
    },
    {
      title: 'Messages',
      lead: 'Write and call in private. Only the two of you can read it, not even we can.',
      steps: [
        'Tap Messages in the bar and choose a handle the first time.',
        'Find somebody by their handle, or show them your code.',
        'In each conversation you can let messages disappear after a while.',
      ],
    },
    {
      title: 'Shout and Ovelo',
      lead: 'Ask for a room, find a partner for a duo, or tell a story that nobody can trace to you.',
      steps: [
        'Shout is a board for short notices. Answers open a private conversation.',
        'Ovelo is for stories. Each one is read by our team before it appears.',
        'Something wrong with a post? Report it from its menu.',
      ],
    },
    {
      title: 'Your listing',
      lead: 'Advertise in Escorts. You decide who can write to you, and when you are available.',
      steps: [
        'Open Escorts and go through the setup steps: name, district, offer, photos, rates, contact.',
        'Send it for review. You are told when it is live.',
        'Switch on "Available now" when you have time, or pause the listing when you have not.',
      ],
    },
    {
      title: 'Dar Ozor and your account',
      lead: 'Read the handbook, also offline. Languages, password and devices are under Account. Take care!',
      steps: [
        'Dar Ozor keeps its documents on your phone. The crisis card is at the foot of its first page.',
        'Under Account you change your name, your picture, your language and your password.',
        'Lost your phone? Sign it out under Security, from any other one.',
      ],
      note: 'Questions? Write to support from "Legal and support".',
    },
  ],
};
