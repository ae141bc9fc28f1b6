/*
 * Renders the top of the file panel in two rows: icon, title and close button, then the tools for
 * mode, question, versions, download and size. Everything is derived from the panel controller
 * during rendering, and clicks go back to the controller or to the callbacks of the parent, so no
 * state lives here. The draft decides between a title field and a plain title, and it also limits
 * some of the tools. An artifact must be open before the header is rendered.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import {
  DownloadIcon,
  MaximizeIcon,
  MessageCircleQuestionMarkIcon,
  MinimizeIcon,
  XIcon,
} from '#ui/icons/icons.ts';
import { ArtifactIcon } from './ArtifactIcon.tsx';
import { artifactKind, artifactTitle } from './artifactKind.ts';
import { ArtifactVersionsMenu } from './ArtifactVersionsMenu.tsx';
import type { ArtifactCompare } from './useArtifactCompare.ts';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

interface ArtifactPanelHeaderProps {
  panel: ArtifactPanelController;
  compare: ArtifactCompare;
  /**
   * Leaves out the heading and the close button and uses the smaller icon, 16 instead of 20.
   */
  embedded: boolean;
  expanded: boolean;
  /** Undefined if the panel can't be expanded. */
  onExpand?: (expanded: boolean) => void;
  /** Called after a question about the file was put into the composer. */
  onAsked: () => void;
}

/** Shows the title of the file and the buttons for it. */
export function ArtifactPanelHeader(props: ArtifactPanelHeaderProps) {
  const { t } = useTranslation();
  const { panel, embedded } = props;
  const { draft, saving } = panel;
  const artifact = panel.artifact!;
  const kind = artifactKind(artifact);
  // The first revision isn't mentioned: at revision 1 the second entry is false and filter drops
  // it, while revision 3 gives both the kind and the revision.
  const meta = [
    t(`assistant.artifacts.kind.${kind}`),
    artifact.revision > 1 &&
      t('assistant.artifacts.panel.revision', { revision: artifact.revision }),
  ].filter(Boolean);

  // While editing, the title field appears even in an embedded panel. There it replaces the line
  // with kind and revision, while a panel that isn't embedded keeps that line below the field.
  return (
    <header className="flex flex-col gap-3 border-b border-line px-4 py-3">
      <div className="flex items-center gap-3">
        <ArtifactIcon kind={kind} size={embedded ? 16 : 20} />
        <div className="min-w-0 flex-1">
          {draft.isEditing ? (
            <input
              className="vl-input"
              maxLength={80}
              readOnly={saving}
              aria-label={t('assistant.artifacts.panel.titleLabel')}
              value={draft.title}
              onChange={({ target }) => draft.changeTitle(target.value)}
            />
          ) : (
            !embedded && (
              <h2 className="truncate text-base font-semibold">{artifactTitle(artifact)}</h2>
            )
          )}
          {(!embedded || !draft.isEditing) && (
            <p className="truncate text-xs text-muted">{meta.join(' · ')}</p>
          )}
        </div>
        {!embedded && (
          <Button
            variant="ghost"
            size="icon-sm"
            aria-label={t('assistant.artifacts.panel.close')}
            tooltip
            onClick={panel.close}
          >
            <XIcon size={17} />
          </Button>
        )}
      </div>
      <Tools {...props} />
    </header>
  );
}

/**
 * Offers the mode tabs only for an editable file in its current version, so the user has to leave
 * an earlier version before editing. The tabs are locked during a save or a restore.
 */
function Tools({ panel, compare, expanded, onExpand, onAsked }: ArtifactPanelHeaderProps) {
  const { t } = useTranslation();
  const { draft, saving, viewedRevision, editable } = panel;
  const ask = t('assistant.artifacts.panel.askAssistant');
  // Names what the click will do, not the present state: an expanded panel gets the text for
  // collapsing.
  const expandText = t(`assistant.artifacts.panel.${expanded ? 'collapse' : 'expand'}`);
  return (
    <div className="@container flex items-center gap-1">
      {editable && viewedRevision === undefined && (
        <SegmentedTabs
          sizing="content"
          className="mr-auto shrink-0"
          label={t('assistant.artifacts.panel.modeLabel')}
          disabled={saving || panel.restoring}
          value={draft.isEditing ? 'edit' : 'preview'}
          tabs={[
            { value: 'preview', label: t('assistant.artifacts.preview') },
            { value: 'edit', label: t('assistant.artifacts.panel.edit') },
          ]}
          onChange={(mode) => (mode === 'edit' ? draft.edit() : draft.preview())}
        />
      )}
      {panel.canAskAssistant && !draft.isEditing && (
        <Button
          variant="ghost"
          size="sm"
          aria-label={ask}
          onClick={() => {
            // Tells the parent only if the controller reports success, because the parent may
            // close the panel in response.
            if (panel.askAssistant()) onAsked();
          }}
        >
          <MessageCircleQuestionMarkIcon size={16} />
          <span className="hidden @sm:inline">{ask}</span>
        </Button>
      )}
      <ArtifactVersionsMenu panel={panel} compare={compare} />
      <Button
        variant="ghost"
        size="icon-sm"
        aria-label={t('assistant.artifacts.download')}
        tooltip
        // The download contains only saved text.
        disabled={draft.changed}
        loading={panel.downloading}
        onClick={() => void panel.download()}
      >
        <DownloadIcon size={16} />
      </Button>
      {onExpand && (
        <Button
          variant="ghost"
          size="icon-sm"
          aria-label={expandText}
          tooltip
          onClick={() => onExpand(!expanded)}
        >
          {expanded ? <MinimizeIcon size={16} /> : <MaximizeIcon size={16} />}
        </Button>
      )}
    </div>
  );
}
