interface HandbookSection {
  label: string;
  heading: string;
  summary: string;
  /** In the handbook's own markdown dialect. */
  body: string;
  isCrisisCard?: boolean;
  /** The text is still to be written. */
  placeholder?: boolean;
}

export interface HandbookDocument {
  id: string;
  title: string;
  /** The foundation is read first. */
  role: 'foundation' | 'chapter';
  chapter: number;
  tagline: string;
  summary: string;
  accent: string;
  version: number;
  contentVersion: string;
  sections: HandbookSection[];
}

export const section = (
  label: string,
  heading: string,
  summary: string,
  body: string,
  marks: Pick<HandbookSection, 'isCrisisCard' | 'placeholder'> = {},
): HandbookSection => ({ label, heading, summary, body: body.trim(), ...marks });
