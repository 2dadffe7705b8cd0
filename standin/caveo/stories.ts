/** The texts of the demo reports. Clients, numbers and events are invented. */
interface RedCategory {
  slug: string;
  label: string;
  shortLabel: string;
  facts: string[];
  accounts: string[];
}

/** In the order of the bits of a verdict code. */
export const RED_CATEGORIES: RedCategory[] = [
  {
    slug: 'time_waster',
    label: 'Time Waster (no-show, last minute cancel)',
    shortLabel: 'Time waster',
    facts: [
      'Confirmed then vanished',
      'Repeated no-shows',
      'Cancelled at the last minute',
      'Gave a wrong or fake address',
    ],
    accounts: [
      'Booked two hours for the evening, confirmed an hour before and then never came. His phone was off the whole night. Two friends of mine had the same from him this month.',
      'Sent more than forty messages over three days, asked for every detail, agreed a time and cancelled when I was already in the taxi. He wrote again the next morning as if nothing had happened.',
      'Gave me a house number that does not exist. I stood in the street for twenty minutes while he kept saying he was just parking. He laughed when I called him about it.',
      'Third no-show in six weeks. Always friendly, always a good excuse, never a deposit. Do not hold a slot for him unless he pays something first.',
    ],
  },
  {
    slug: 'aggressive_threatening',
    label: 'Aggressive / Threatening Behaviour',
    shortLabel: 'Aggressive',
    facts: ['Aggressive on the phone', 'Sent threatening messages', 'Intimidating behaviour', 'Verbally abusive'],
    accounts: [
      'Calm in his messages, but he began shouting as soon as I told him the time was over. He stood in front of the door for some minutes before he let me pass.',
      'I said no to a booking because he would not give his name. He then called eleven times and told me what he would do if he ever saw me in town.',
      'He had been drinking and got angry about the price he had agreed to. He punched the wall beside me. I left without my coat and called a friend to fetch me.',
      'Very polite until I asked for the money. Then he raised his voice, called me names and threw a glass into the sink. The neighbours came to look.',
    ],
  },
  {
    slug: 'robbery_theft',
    label: 'Robbery / Theft',
    shortLabel: 'Robbery',
    facts: ['Took cash', 'Took belongings', 'Refused to return items', 'Used a distraction to steal'],
    accounts: [
      'He asked for a glass of water, and while I was in the kitchen he took the money back out of the drawer together with what was there from the day before.',
      'He left in a hurry after a phone call. Ten minutes later I saw that my second phone and a ring were gone. He has blocked my number since.',
      'Two men came although one had booked. While one of them talked to me the other went through my bag. I have reported it and kept the camera pictures.',
    ],
  },
  {
    slug: 'violence_assault',
    label: 'Violence or Physical Assault',
    shortLabel: 'Violence',
    facts: ['Physically assaulted me', 'Restrained me against my will', 'A weapon was involved'],
    accounts: [
      'He grabbed my arm when I asked him to leave and would not let go. I shouted, a neighbour knocked at the door and he ran. I had bruises for two weeks.',
      'He pushed me against the wall because I wanted to end the booking early. I got out through the back door. The police have his number. Please do not see him alone.',
      'He had a knife in the inside pocket of his jacket and let me see it while he talked about the price. I gave him everything back and he left.',
    ],
  },
  {
    slug: 'refused_to_pay',
    label: 'Refused to Pay / Payment Issue',
    shortLabel: 'Non-payment',
    facts: ['Refused to pay', 'Paid less than agreed', 'Fake or reversed transfer', 'Chargeback after the booking'],
    accounts: [
      'He showed me a bank transfer on his phone that never arrived. The picture was an old one with the date cut off. Ask for cash, and count it before you begin.',
      'Agreed the price in writing, then put half of it on the table and said that it was enough. When I complained he threatened to call my landlord.',
      'Paid by card, thanked me, wrote a nice message the next day and took the money back through his bank three weeks later.',
      'The notes he gave me were false. You only see it under a good light. He picked a late hour and asked me to keep the lamp low.',
    ],
  },
  {
    slug: 'disrespected_boundaries',
    label: 'Disrespected Boundaries',
    shortLabel: 'Boundaries',
    facts: ['Ignored a clear no', 'Pushed past agreed limits', 'Filmed or photographed without consent'],
    accounts: [
      'I told him before and during the booking what I do not offer. He tried again and again and said that everybody else lets him. I ended it after twenty minutes.',
      'I found his phone leaning against a lamp, recording. He said it was only an alarm clock. He deleted the film in front of me, but I do not know where else it went.',
      'He does not hear the word no. He stopped only when I stood up and opened the door, and then he asked for his money back.',
    ],
  },
  {
    slug: 'attempted_remove_protection',
    label: 'Attempted to Remove Protection',
    shortLabel: 'Protection removal',
    facts: ['Tried to remove the condom', 'Refused protection'],
    accounts: [
      'Tried to take the protection off without asking, twice. I stopped the booking the second time and he became very rude. He knew exactly what he was doing.',
      'He asked on the phone, I said no, and he came anyway and would not use any. When I asked him to leave he wanted the whole amount back.',
    ],
  },
  {
    slug: 'stalking_harassment',
    label: 'Stalking / Harassment After Visit',
    shortLabel: 'Stalking',
    facts: [
      'Repeated unwanted contact',
      'Showed up uninvited',
      'Found my personal details',
      'Kept contacting after being blocked',
    ],
    accounts: [
      'He has written to me from five different numbers since I blocked him. Last week he waited outside the building at the time when I usually leave.',
      'He found my private profile through a picture and sent my sister a friend request. He says he only wants to talk. Please be careful with photos that show your window.',
      'Flowers, letters and then a key ring with my real name on it. He was harmless for the first three visits. I have moved since.',
    ],
  },
  {
    slug: 'fake_identity',
    label: 'Fake Identity / Catfish',
    shortLabel: 'Fake identity',
    facts: ['Used a fake name', 'Used fake photos', 'A different person than expected', 'Gave fake booking details'],
    accounts: [
      'The man at the door was not the man in the photos and did not know the name that he had booked under. I did not let him in.',
      'Says he is a doctor at the hospital and sends a badge. The badge is a picture from a shop that sells office things. The name on it changes.',
      'Uses at least three names with the same voice and the same way of writing. Asks for a discount because he is a friend of somebody you know. He is not.',
    ],
  },
  {
    slug: 'underage_concern',
    label: 'Underage concern',
    shortLabel: 'Underage concern',
    facts: [],
    accounts: [
      'What he said on the phone made me fear for the safety of a young person. I ended the call, wrote everything down and told the police the same evening.',
    ],
  },
  {
    slug: 'other',
    label: 'Other',
    shortLabel: 'Other',
    facts: ['Made me feel unsafe', 'Behaviour was uncomfortable', 'Was dishonest', 'Would warn other members'],
    accounts: [
      'Nothing that I could take to the police, but I would not see him again. He locked the door behind me and put the key into his pocket without a word.',
      'He had clearly taken something and fell asleep in the middle of a sentence. I had to call an ambulance. He was angry with me afterwards.',
    ],
  },
];

export const GREEN_CATEGORIES = [
  'respectful_polite',
  'paid_in_full',
  'punctual',
  'respected_boundaries',
  'good_communication',
  'would_see_again',
  'regular_client',
  'respectful_courteous',
];

export const GREEN_NOTES = [
  'Came on time, had the exact amount ready and asked before everything. An easy evening.',
  'Sends his name and a photo without being asked. Has been the same every time for two years.',
  'A little shy at first, very kind. Wrote afterwards to say that he was home.',
  'Cancelled once, told me a day before and paid for the time anyway.',
  'Clear messages, no haggling, left when the time was over. I would see him again.',
  'Uses a stick and needs a lift or a ground floor. Polite and patient.',
  'Brought his own water and his own towel, and thanked me for the clear rules.',
];

export const PLACES = [
  'Camden, London',
  'Croydon',
  'Leeds city centre',
  'Manchester, Northern Quarter',
  'Salford Quays',
  'Birmingham, Jewellery Quarter',
  'Bristol, Clifton',
  'Cardiff Bay',
  'Glasgow, West End',
  'Edinburgh, Leith',
  'Liverpool, Ropewalks',
  'Brighton',
  'Nottingham',
  'Sheffield',
  'Newcastle, Quayside',
  'Reading station',
  'Heathrow hotels',
  'Milton Keynes',
];

export const UPDATES = [
  'He has a new number that ends in the same three digits. Same voice.',
  'Another member told me the same story about him this week.',
  'He tried to book again under another name. I recognised the way he writes.',
];
