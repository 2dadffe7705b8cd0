export const CATEGORIES = ['women', 'men', 'trans'] as const;
export const ATTRIBUTE_KINDS = ['sees', 'service', 'language', 'do', 'dont'] as const;

export const VOCABULARY = {
  sees: ['Men', 'Women', 'Couples', 'Trans people', 'Disabled clients'],
  services: [
    'Dinner dates',
    'Overnights',
    'Massage',
    'Girlfriend experience',
    'Role play',
    'Domination',
    'Fetish',
    'Travel companion',
  ],
  languages: [
    { code: 'en', name: 'English' },
    { code: 'pt', name: 'Portuguese' },
    { code: 'es', name: 'Spanish' },
    { code: 'th', name: 'Thai' },
    { code: 'fr', name: 'French' },
    { code: 'ro', name: 'Romanian' },
  ],
};

export const AREAS = [
  { id: 'london', city: 'London', area_name: null },
  { id: 'manchester-centre', city: 'Manchester', area_name: 'City centre' },
  { id: 'manchester-salford', city: 'Manchester', area_name: 'Salford' },
  { id: 'brighton', city: 'Brighton', area_name: null },
];

const DISTRICT_NAMES = {
  London: {
    E1: 'Whitechapel',
    E8: 'Hackney',
    EC1: 'Clerkenwell',
    N1: 'Islington',
    NW1: 'Camden',
    SE1: 'Southwark',
    SW1: 'Westminster',
    SW7: 'South Kensington',
    W1: 'Mayfair and Soho',
    W2: 'Paddington',
  },
  Manchester: { M1: 'Piccadilly', M3: 'Deansgate', M4: 'Northern Quarter', M5: 'Salford Quays' },
  Brighton: { BN1: 'Brighton centre', BN2: 'Kemptown', BN3: 'Hove' },
};

export const DISTRICTS = Object.entries(DISTRICT_NAMES)
  .flatMap(([city, districts]) => Object.entries(districts).map(([code, label]) => ({ code, label, city })))
  .map((district, position) => ({ ...district, position }));

export const isDistrict = (code: unknown) => DISTRICTS.some((district) => district.code === code);
