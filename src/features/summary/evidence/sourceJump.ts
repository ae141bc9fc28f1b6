import { createContext } from 'react';
import type { EvidenceSource } from '#models/summary/records.ts';
import type { TranscriptAnchor } from '#ui/textAnchors/transcriptAnchor.ts';

export type JumpToSource = (anchors: TranscriptAnchor[]) => void;

/** Shows the evidence of a statement in the transcript. Null if the page can't do this. */
export const SourceJumpContext = createContext<JumpToSource | null>(null);

/** Adds the text and speaker to evidence, if the summary contains only its position. */
export type ResolveSource = (source: EvidenceSource) => EvidenceSource | undefined;

export const SourceResolverContext = createContext<ResolveSource | null>(null);
