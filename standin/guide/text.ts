interface GuideSection {
  title: string;
  /** Said by the tour's narrator as well: it has to fit into one scene. */
  lead: string;
  steps: string[];
  note?: string;
}

/** The user guide in one language: the written page is made of it, and the tour's scenes. */
export interface GuideText {
  title: string;
  contents: string;
  /** Ten, in the same order in every language. */
  sections: GuideSection[];
}
