import '#base/unbuilt.ts';
import { createContext } from 'react';

/** A place in a transcript: a segment, or words that stand somewhere in it. */
export type TranscriptAnchor =
  | { kind: 'segment'; segment_id: string }
  | { kind: 'quote'; text: string };

export type JumpToSource = (anchors: TranscriptAnchor[], origin: HTMLElement) => void;

/** How the page leads from a statement to the words behind it; null where it cannot. */
export const SourceJumpContext = createContext<JumpToSource | null>(null);
