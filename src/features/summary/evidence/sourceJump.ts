import { createContext } from 'react';
import type { TranscriptAnchor } from '#ui/textAnchors/transcriptAnchor.ts';
import type { EvidenceSource } from '#models/summary/records.ts';

export type JumpToSource = (anchors: TranscriptAnchor[], origin: HTMLElement) => void;

/** How the page leads from a statement to the words behind it; null where it cannot. */
export const SourceJumpContext = createContext<JumpToSource | null>(null);

/** Completes evidence of which a summary tells only the place. */
export type ResolveSource = (source: EvidenceSource) => EvidenceSource | undefined;

export const SourceResolverContext = createContext<ResolveSource | null>(null);
