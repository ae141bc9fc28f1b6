/*
 * Shows a button that opens the list of a file's revisions. Opening the menu sets the key under
 * which the list is loaded. Picking an entry goes to the panel controller for viewing, or to the
 * compare object for a comparison. Which version is current and which is on display is worked out
 * from the controller's revision numbers at each render, not from the list. Nothing appears for a
 * file whose revision is below 1.
 */
import { useState } from 'react';
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { CheckIcon, GitCompareArrowsIcon, HistoryIcon } from '#ui/icons/icons.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { chatArtifactsApi } from './api.ts';
import type { ProfileChatArtifactVersion } from './artifactVersion.ts';
import type { ArtifactCompare } from './useArtifactCompare.ts';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

interface ArtifactVersionsMenuProps {
  panel: ArtifactPanelController;
  compare: ArtifactCompare;
}

/** Lists the versions of the file, which the user can view or compare. */
export function ArtifactVersionsMenu({ panel, compare }: ArtifactVersionsMenuProps) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const { artifact_id: id, revision } = panel.artifact!;
  // The key is undefined while the menu is closed, so the list isn't tied to the file until it is
  // needed. It contains the revision too: a save that takes the file from 2 to 3 gives a new key
  // instead of reusing that of the older list.
  const versions = useLoaded(open ? `${id} ${revision}` : undefined, () =>
    chatArtifactsApi.listProfileChatArtifactVersions(id),
  );
  // Must stay below the hooks, which React needs to run in the same order at each render.
  if (revision < 1) return null;
  const label = t('assistant.artifacts.panel.versionsLabel');
  // Is false when there are entries, and then no remark is drawn. A missing value after loading
  // counts as a failure, unlike an empty list.
  const remark = (() => {
    if (versions.loading) return <Spinner size={16} />;
    if (!versions.value) return t('assistant.artifacts.panel.versionsFailed');
    return versions.value.length === 0 && t('assistant.artifacts.panel.versionsEmpty');
  })();

  return (
    <DropdownMenu.Root open={open} onOpenChange={setOpen}>
      <DropdownMenu.Trigger>
        <Button
          variant="ghost"
          size="icon-sm"
          aria-label={label}
          tooltip
          disabled={panel.saving}
          loading={compare?.comparing}
        >
          <HistoryIcon size={16} />
        </Button>
      </DropdownMenu.Trigger>
      <DropdownMenu.Content align="end" className="w-80 max-w-[calc(100vw-24px)]">
        <DropdownMenu.Label>{label}</DropdownMenu.Label>
        {remark && <div className="px-2.5 py-2 text-sm text-muted">{remark}</div>}
        {versions.value?.map((version) => (
          <VersionItem
            key={version.revision}
            version={version}
            current={version.revision === revision}
            shown={version.revision === (panel.viewedRevision ?? revision)}
            onView={() => panel.viewVersion(version.revision)}
            onCompare={
              compare &&
              (() => {
                setOpen(false);
                void compare.compare(version.revision);
              })
            }
          />
        ))}
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}

interface VersionItemProps {
  version: ProfileChatArtifactVersion;
  /**
   * True for the artifact's own revision. It gets a label but no compare button, since it would be
   * compared with itself.
   */
  current: boolean;
  /**
   * True for the version on display, which has the check. With 3 as the current revision and 1
   * being viewed, the check is at 1 and the label at 3.
   */
  shown: boolean;
  onView: () => void;
  onCompare?: () => void;
}

function VersionItem({ version, current, shown, onView, onCompare }: VersionItemProps) {
  const { t } = useTranslation();
  const { revision, editor, created_at } = version;
  return (
    <div className="flex items-center">
      <DropdownMenu.Item className="min-w-0 flex-1 items-start" onSelect={onView}>
        <CheckIcon size={14} className={shown ? 'mt-1 text-accent' : 'mt-1 invisible'} />
        <span className="min-w-0">
          <span className="block truncate">
            {t('assistant.artifacts.panel.versionItem', { revision })}
            {' · '}
            {t(`assistant.artifacts.panel.editor.${editor}`)}
            {current && (
              <em className="ml-1.5 text-accent not-italic">
                {t('assistant.artifacts.panel.current')}
              </em>
            )}
          </span>
          <span className="block text-xs text-muted">{formatDateTime(created_at)}</span>
        </span>
      </DropdownMenu.Item>
      {!current && onCompare && (
        <DropdownMenu.Item
          className="shrink-0 text-xs text-muted"
          aria-label={t('ui2.threadView.versions.compareLabel', { revision })}
          onSelect={onCompare}
        >
          <GitCompareArrowsIcon size={14} />
          {t('ui2.threadView.versions.compare')}
        </DropdownMenu.Item>
      )}
    </div>
  );
}
