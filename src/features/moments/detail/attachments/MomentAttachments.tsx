/*
 * Lists the attachments of a loaded moment and previews texts in a sheet. MomentAttachments finds
 * the sources and keeps their array stable, and Attachments loads a download for each asset id and
 * passes it to the items. Clicking a previewable item stores a Preview, which opens the sheet.
 */
import { useId, useMemo, useState } from 'react';
import { withStructuralSharing } from '#base/withStructuralSharing.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentSource } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { MomentRecording } from '#models/moments/recording.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { attachmentSources } from '../../display/attachmentSources.ts';
import { AttachmentItem } from './AttachmentItem.tsx';
import { TextAttachmentPreview } from './TextAttachmentPreview.tsx';
import { useAttachmentDownloads } from './useAttachmentDownloads.ts';
import './attachments.css';

/**
 * The download is the one from the time of the click. The sheet prefers the current one from
 * `downloads` and uses this one if a renewal failed.
 */
interface Preview {
  name: string;
  source: MomentSource;
  download: MomentRecording;
}

function Attachments({ sources }: { sources: readonly MomentSource[] }) {
  const { t } = useTranslation();
  const headingId = useId();
  const { downloads, reload } = useAttachmentDownloads(sources);
  const [preview, setPreview] = useState<Preview>();
  // An asset id missing from the map is still loading, while an id with the value undefined has
  // failed. So `has` and `get` answer different questions below.
  const hasFailed = [...downloads.values()].includes(undefined);
  return (
    <section aria-labelledby={headingId} className="grid gap-2">
      <h2 id={headingId} className="text-sm font-semibold text-muted">
        {t('detail.attachments')}
      </h2>
      <ul className="vl-attachments">
        {sources.map((source, index) => {
          // Items call `onPreview` only if isPreviewable accepted this download, which makes
          // `download!` valid there. The index in the key keeps keys unique if an asset is listed
          // twice.
          const download = downloads.get(source.asset_id!);
          return (
            <li key={`${source.asset_id}-${index}`}>
              <AttachmentItem
                source={source}
                download={download}
                loading={!downloads.has(source.asset_id!)}
                onPreview={(name) => setPreview({ name, source, download: download! })}
              />
            </li>
          );
        })}
      </ul>
      {hasFailed && (
        <LoadFailedView
          variant="inline"
          message={t('detail.attachmentUnavailable')}
          onRetry={reload}
        />
      )}
      <FloatingSheet
        open={preview !== undefined}
        onClose={() => setPreview(undefined)}
        title={preview?.name}
        width="min(44rem, 100%)"
      >
        {preview && (
          <TextAttachmentPreview
            key={preview.source.asset_id}
            label={preview.name}
            text={preview.source.text}
            url={(downloads.get(preview.source.asset_id!) ?? preview.download).download_url}
          />
        )}
      </FloatingSheet>
    </section>
  );
}

export function MomentAttachments({ detail }: { detail: MomentDetail }) {
  const found = useMemo(() => attachmentSources(detail), [detail]);
  const [shownSources, keepSources] = useState(found);
  // Keep the old array if the attachments are the same, so that their download URLs aren't loaded again.
  const sources = withStructuralSharing(shownSources, found);
  // Setting state while rendering makes React render again at once. By then both arrays are the
  // same, so it doesn't loop.
  if (sources !== shownSources) keepSources(sources);
  return sources.length > 0 && <Attachments sources={sources} />;
}
