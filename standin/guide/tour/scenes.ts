/** Every scene takes the same time in every language, so that a change of language goes on in the same scene. */
export const SCENE_SECONDS = 6;

/** What each scene shows beside its title, in the order of the guide's sections. */
export const SCENES = [
  { image: 'kestrava-icon-512.png', glow: '#e4566e' },
  { sign: '!', glow: '#e02b2b' },
  { sign: '3', glow: '#3ec46d' },
  { sign: '60', glow: '#e8a33d' },
  { sign: '?', glow: '#e4566e' },
  { sign: '⚑', glow: '#3ec46d' },
  { sign: '…', glow: '#5aa9e6' },
  { image: 'ovelo-icon-512.png', glow: '#a78bfa' },
  { image: 'escorts-icon-512.png', glow: '#ff8fb1' },
  { sign: '◆', glow: '#e8b34b' },
];
