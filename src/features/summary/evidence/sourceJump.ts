import '#base/unbuilt.ts';
import { createContext } from 'react';
import type { JumpToSource } from '#features/moments/playback/useSourceJump.ts';

/** How the page leads from a statement to the words behind it; null where it cannot. */
export const SourceJumpContext = createContext<JumpToSource | null>(null);
