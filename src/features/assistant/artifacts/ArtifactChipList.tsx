/*
 * Lists files as cards with a title, some details and a download button. If a surrounding
 * component provides the artifact panel, the card also opens the file there and is highlighted
 * while it is the open one. Without a panel, the same content is shown as plain text and can still
 * be downloaded.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { DownloadIcon } from '#ui/icons/icons.ts';
import type { ProfileChatArtifact } from '../chat/records.ts';
import { ArtifactIcon } from './ArtifactIcon.tsx';
import { artifactKind, artifactSize, artifactTitle } from './artifactKind.ts';
import { useArtifactPanelContext } from './artifactPanelContext.ts';
import { useArtifactDownload } from './useArtifactDownload.ts';

/** Lists the files that the assistant has written for an answer. */
export function ArtifactChipList({ artifacts = [] }: { artifacts?: ProfileChatArtifact[] }) {
  const { t } = useTranslation();
  if (artifacts.length === 0) return null;
  return (
    <ul aria-label={t('assistant.artifacts.label')} className="flex min-w-0 flex-wrap gap-2">
      {artifacts.map((artifact) => (
        <ArtifactChip key={artifact.artifact_id} artifact={artifact} />
      ))}
    </ul>
  );
}

/**
 * A component of its own, because each file needs its own download hook and hooks can't be called
 * in a loop.
 */
function ArtifactChip({ artifact }: { artifact: ProfileChatArtifact }) {
  const { t } = useTranslation();
  const panel = useArtifactPanelContext();
  const { downloading, download } = useArtifactDownload(artifact);
  const kind = artifactKind(artifact);
  const title = artifactTitle(artifact);
  const { name, size_bytes } = artifact;
  // The file name is left out if it equals the title. With the title `Report` and the name
  // `report.docx`, the line shows the kind, `report.docx` and the size. The filter removes the
  // `false` of a skipped name as well as empty parts, so no stray dots remain.
  const meta = [
    t(`assistant.artifacts.kind.${kind}`),
    title !== name && name,
    artifactSize(size_bytes),
  ].filter(Boolean);
  // Compares ids, so a different object for the same file still matches. Without a panel or an
  // open file, the left side is undefined and the result is false.
  const isOpen = panel?.artifact?.artifact_id === artifact.artifact_id;

  const content = (
    <>
      <ArtifactIcon kind={kind} />
      <span className="min-w-0">
        <span className="block truncate font-medium">{title}</span>
        <span className="block truncate text-xs text-muted">{meta.join(' · ')}</span>
      </span>
    </>
  );
  // Shared by the button and the plain version, so both have the same layout.
  const look = 'flex min-w-0 flex-1 items-center gap-3 py-2.5 pl-3.5 pr-1 text-start';
  // Opening and downloading are separate buttons side by side, since HTML doesn't allow a button
  // inside another. The border reacts to the pointer only if a click would open something new.
  return (
    <li
      className={cn(
        'flex w-full max-w-md items-center rounded-lg border bg-panel text-sm transition-colors',
        isOpen ? 'border-accent' : 'border-line',
        panel && !isOpen && 'hover:border-line-strong',
      )}
    >
      {panel ? (
        <button
          type="button"
          aria-label={t('assistant.artifacts.open', { title })}
          aria-pressed={isOpen}
          className={look}
          onClick={() => panel.open(artifact)}
        >
          {content}
          <span aria-hidden className="ml-auto shrink-0 pl-2 text-xs font-medium text-accent">
            {t('assistant.artifacts.openShort')}
          </span>
        </button>
      ) : (
        <div className={look}>{content}</div>
      )}
      <Button
        variant="ghost"
        size="icon-sm"
        className="mx-1.5 shrink-0"
        aria-label={t('assistant.artifacts.download')}
        tooltip
        loading={downloading}
        onClick={() => void download()}
      >
        <DownloadIcon size={16} />
      </Button>
    </li>
  );
}
