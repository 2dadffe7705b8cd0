/** The questions that members ask most, in English whatever language the app speaks. */
export const QUESTIONS = [
  {
    question: 'Is my story really anonymous?',
    answer: 'To other readers, yes. Your username is never shown with a story. Moderators can see who wrote what.',
  },
  {
    question: 'Why does my story say “In review”?',
    answer:
      'A moderator reads every story before it is shown. Once it is approved it says “Live” under My posts, and it is on the feed.',
  },
  {
    question: 'Why was my story not approved?',
    answer:
      'Usually because it names or describes a person, holds contact details, or is not a story. You will find a short reason under My posts.',
  },
  {
    question: 'Can I post a story to report someone?',
    answer:
      'No. Reports about a person belong in Caveo, where members find them when they search. A story that holds a phone number is blocked, and you are shown the way to Caveo.',
  },
  {
    question: 'Can I delete my story?',
    answer:
      'Yes, and for good: tap the bin icon on the story under My posts. Your own list can still show it as “Deleted” until you clear it.',
  },
  {
    question: 'What do the reactions mean?',
    answer:
      'They are a quick sign, without words, that you have read a story and felt something. You have one for each story, and you can change it or take it back at any time.',
  },
];
