/*
 * Renders the preview pane for one opened file: a header with its name and actions, and its text
 * below. The file is loaded by a hook from the `opened` record, and the same result feeds both the
 * badge for extracted text and the text view. Downloading is separate from the preview: it asks
 * for a URL on each click and fetches the file again.
 */
import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import { snapshotApi } from '#features/projects/api.ts';
import { FileText } from '#features/projects/files/FileText.tsx';
import { useProjectFile } from '#features/projects/files/useProjectFile.ts';
import type { ReviewedFile } from '#features/projects/records.ts';
import { saveFile } from '#hosts/fileDownload.ts';
import { useTranslation } from '#i18n/texts.ts';
import { loadFile } from '#transport/calls/loadFile.ts';
import { Button } from '#ui/base/Button.tsx';
import { Badge } from '#ui/common/Badge.tsx';
import { DownloadIcon, XIcon } from '#ui/icons/icons.ts';
import { useProjectChanges } from '../frame/useProjectChanges.ts';

interface DownloadButtonProps {
  projectId: string;
  /**
   * Identifies the file in the download request; the path isn't sent.
   */
  versionId: string;
  /** The name of the downloaded file. */
  name: string;
}

function DownloadButton({ projectId, versionId, name }: DownloadButtonProps) {
  const { t } = useTranslation();
  const { saving, change } = useProjectChanges();
  // Running the download through `change` gives the button its loading state and ties a failure to
  // the text key in `failed`.
  const download = () =>
    change({
      async work() {
        // The URL is requested at the time of the click and used at once, not kept for later
        // clicks. Saving starts only after the whole file has loaded, so a failed load saves
        // nothing.
        const { download_url } = await snapshotApi.getSnapshotFileDownload(projectId, versionId);
        await saveFile(await loadFile(download_url), name);
      },
      failed: 'projects.files.failures.other',
    });
  return (
    <Button
      variant="ghost"
      size="icon-sm"
      aria-label={t('projects.cloud.download')}
      tooltip
      loading={saving}
      onClick={() => void download()}
    >
      <DownloadIcon size={16} />
    </Button>
  );
}

interface FilePaneProps {
  opened: ReviewedFile;
  onClose: () => void;
}

/** Shows the file that the user has opened from the list. */
export function FilePane({ opened, onClose }: FilePaneProps) {
  const { t } = useTranslation();
  const { projectId, path, versionId } = opened;
  const { file } = useProjectFile(opened);
  // Used as the heading, the section's label and the name of the saved file. The heading's tooltip
  // shows the full path, with any bidi marks left in.
  const name = stripBidiMarks(path.split('/').at(-1)!);

  const close = t('projects.files.closePreview');
  return (
    <section
      aria-label={name}
      // Keep the file in view while the user scrolls a long list.
      className="flex min-w-0 flex-col gap-4 md:sticky md:top-0 md:max-h-[calc(100dvh-6rem)] md:self-start md:overflow-y-auto md:border-l md:border-line md:pl-6"
    >
      <header className="flex items-center gap-2">
        <h2 className="min-w-0 flex-1 truncate font-medium" data-tooltip={path}>
          {name}
        </h2>
        {file.value?.extracted && <Badge>{t('projects.files.extracted')}</Badge>}
        {/* Only files in the cloud have a version and can be downloaded. */}
        {projectId && versionId && (
          <DownloadButton projectId={projectId} versionId={versionId} name={name} />
        )}
        <Button variant="ghost" size="icon-sm" aria-label={close} tooltip onClick={onClose}>
          <XIcon size={16} />
        </Button>
      </header>
      <FileText path={path} file={file} />
    </section>
  );
}
