import { useState } from 'react';
import { cn } from '#ui/base/cn.ts';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { useTranslation } from '#texts/texts.ts';
import { ArtifactBody } from './ArtifactBody.tsx';
import { ArtifactEditActions } from './ArtifactEditActions.tsx';
import { ArtifactNotices } from './ArtifactNotices.tsx';
import { ArtifactPanelHeader } from './ArtifactPanelHeader.tsx';
import { panelWidthBounds } from './panelWidth.ts';
import { useArtifactCompare } from './useArtifactCompare.ts';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

export interface ArtifactPanelLayout {
  /** It stands beside the chat. */
  split: boolean;
  compact: boolean;
  /** It stands in the review pane. */
  embedded?: boolean;
  width: number;
  max: number;
  resize: (width: number) => void;
  resetWidth: () => void;
}

interface ArtifactSidePanelProps {
  panel: ArtifactPanelController;
  layout: ArtifactPanelLayout;
}

const places = {
  screen: 'fixed inset-0 z-50',
  embedded: 'h-full',
  split: 'relative shrink-0 border-l border-line',
  inset: 'absolute inset-0 z-10',
};

/** A file that the assistant made: to read, edit, compare and download. */
export const ArtifactSidePanel = (props: ArtifactSidePanelProps) =>
  props.panel.artifact ? <OpenPanel {...props} /> : null;

function OpenPanel({ panel, layout }: ArtifactSidePanelProps) {
  const { t } = useTranslation();
  const [expanded, setExpanded] = useState(false);
  const compare = useArtifactCompare(panel);
  const { split, compact, embedded = false, width, max, resize, resetWidth } = layout;
  const place = (() => {
    if (expanded) return 'screen';
    if (embedded) return 'embedded';
    if (split) return 'split';
    return compact ? 'inset' : 'screen';
  })();
  useCloseByEscape(true, () => (expanded ? setExpanded(false) : panel.close()));

  return (
    <section
      aria-label={t('assistant.artifacts.panel.label')}
      className={cn('flex min-w-0 flex-col bg-panel text-sm', places[place])}
      style={{ width: place === 'split' ? width : undefined }}
    >
      {place === 'split' && (
        <ResizeHandle
          edge="start"
          width={width}
          min={panelWidthBounds.min}
          max={max}
          label={t('assistant.artifacts.panel.resize')}
          onResize={resize}
          onReset={resetWidth}
        />
      )}
      <ArtifactPanelHeader
        panel={panel}
        compare={compare}
        embedded={embedded}
        expanded={expanded}
        onExpand={(split || compact) && !embedded ? setExpanded : undefined}
        onAsked={() => {
          // The composer with the question stands below.
          if (place !== 'split' && place !== 'embedded') panel.close();
        }}
      />
      <ArtifactNotices panel={panel} compare={compare} />
      <ArtifactBody panel={panel} />
      {panel.draft.editing && <ArtifactEditActions panel={panel} />}
    </section>
  );
}
