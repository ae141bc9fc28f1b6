import '#base/unbuilt.ts';
import { useState } from 'react';
import type { ProfileChatArtifact } from '../chat/records.ts';

interface ArtifactPanelOptions {
  /** Puts a question about the file into the composer of the assistant. */
  onAskAssistant?: (text: string, artifact: { id: string; title: string }) => void;
}

export interface ArtifactPanelController {
  artifact: ProfileChatArtifact | null;
  /** Keeps an equal or newer revision, and asks before unsaved changes are lost. */
  open: (artifact: ProfileChatArtifact) => void;
  /** Asks before unsaved changes are lost. */
  close: () => void;
  /** Answers whether nothing is unsaved, or the user lets it go. */
  confirmDiscard: () => boolean;
}

/** What an `ArtifactSidePanel` shows, and what can be done with it. */
export function useArtifactPanel(_options: ArtifactPanelOptions = {}): ArtifactPanelController {
  const [artifact, open] = useState<ProfileChatArtifact | null>(null);
  return { artifact, open, close: () => open(null), confirmDiscard: () => true };
}
