declare module '*.png' {
  import type { ImageSourcePropType } from 'react-native';

  const source: ImageSourcePropType;
  export default source;
}

declare module '*.jpg' {
  import type { ImageSourcePropType } from 'react-native';

  const source: ImageSourcePropType;
  export default source;
}

/** The data of the mark's one path: `scripts/brandMarks.js` reads it when the app is built. */
declare module 'simple-icons/icons/*.svg' {
  const path: string;
  export default path;
}

declare module '*.wav' {
  const source: number;
  export default source;
}
