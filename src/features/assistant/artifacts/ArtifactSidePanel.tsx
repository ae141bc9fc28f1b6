import '#base/unbuilt.ts';
import { useTranslation } from '#texts/texts.ts';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

export interface ArtifactPanelLayout {
  /** It stands beside the chat. */
  split: boolean;
  compact: boolean;
  /** It stands in the review pane. */
  embedded: boolean;
  width: number;
  max: number;
  resize: (width: number) => void;
  resetWidth: () => void;
}

interface ArtifactSidePanelProps {
  panel: ArtifactPanelController;
  layout: ArtifactPanelLayout;
}

/** A file that the assistant made: to read, edit, compare and download. */
export function ArtifactSidePanel({ panel: { artifact } }: ArtifactSidePanelProps) {
  const { t } = useTranslation();
  if (!artifact) return null;
  return (
    <div className="flex flex-col gap-1 p-5">
      <h2 className="font-semibold">{artifact.title || artifact.name}</h2>
      <p className="text-muted">{t('notBuilt.hint')}</p>
    </div>
  );
}
