/**
 * A text that the service stores with a moment. Its editor keeps unsaved changes on the device under this place. On the
 * next visit, `useUnsavedWords` compares them with the stored text.
 */
export type MomentTextPlace =
  | {
      kind: 'transcript';
      momentId: number;
      /** Undefined if the user has edited the whole transcript. */
      segmentId?: string;
      /** The revision that the user has edited. Undefined if the changes can't be saved automatically. */
      revision?: number;
    }
  | { kind: 'summary'; documentId: string; sectionId: string; language: string }
  /** A note that was being saved. `sentAt` is in milliseconds since the epoch. */
  | { kind: 'sentNote'; sentAt: number };
