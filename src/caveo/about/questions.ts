/** The questions that members ask most, in English whatever language the app speaks. */
export const QUESTIONS = [
  {
    question: 'Who can join Caveo?',
    answer:
      'Only verified professionals of the industry. Your verification during sign-up has to be complete before you can search or report.',
  },
  {
    question: 'How does verification work?',
    answer:
      'During sign-up you take a photo of your passport or photo ID and record a short face check. A person on our team looks at both by hand before your account is approved, usually within 24 hours.',
  },
  {
    question: 'Is it really anonymous?',
    answer:
      'Yes. Your identity is never shown to anyone you search or report, nor to anyone who searches or reports you. A report is only seen by a member who searches for that exact number, username or email address: there is no public feed.',
  },
  {
    question: 'What can I search and report?',
    answer: 'Phone numbers, usernames and email addresses. Choose which one it is before you search or report.',
  },
  {
    question: 'How do I report someone?',
    answer:
      'Open the Red flag tab, choose the kind of contact detail, pick two categories, tick what applies and say what happened. You can add photos. It takes about 60 seconds.',
  },
  {
    question: 'Can I edit or remove my own reports?',
    answer:
      'The text of a report stays as it is, but you can add an update with its own date at any time. You can also ask for a report to be withdrawn: a moderator decides, and then it is hidden from search. Nothing is deleted.',
  },
  {
    question: 'Why Android first?',
    answer: 'To reach the community sooner. A version for iOS is planned.',
  },
  {
    question: 'Does it cost anything?',
    answer: 'It is free during the launch. After that it costs from £4.99 a month.',
  },
  {
    question: 'Is this a substitute for the police?',
    answer:
      'No. Caveo is a safety tool of the community, not an emergency service. In immediate danger always call 999. When it is not an emergency, call 101.',
  },
];
