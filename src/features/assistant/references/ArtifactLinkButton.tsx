import type { ReactNode } from 'react';
import type { ProfileChatArtifact } from '../chat/records.ts';
import { useArtifactPanelContext } from '../artifacts/artifactPanelContext.ts';
import { useArtifactDownload } from '../artifacts/useArtifactDownload.ts';

interface ArtifactLinkButtonProps {
  artifact: ProfileChatArtifact;
  children: ReactNode;
}

/** A link to a file that the assistant made: it opens the file, or downloads it where it cannot be opened. */
export function ArtifactLinkButton({ artifact, children }: ArtifactLinkButtonProps) {
  const panel = useArtifactPanelContext();
  const { downloading, download } = useArtifactDownload(artifact);
  return (
    <button
      type="button"
      className="vl-chat-file-link"
      disabled={downloading}
      onClick={() => (panel ? panel.open(artifact) : void download())}
    >
      {children}
    </button>
  );
}
