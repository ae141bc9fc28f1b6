import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { authorizeExport } from '#features/summary/export/authorizeExport.ts';
import type { ExportInput } from '#features/summary/export/calls.ts';
import { t } from '#texts/texts.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { copyText } from '#ui/environment/copyText.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';
import { hasSummaryContent } from '../rules/content.ts';

function startDownload(address: string, filename: string): void {
  const link = document.createElement('a');
  Object.assign(link, { href: address, download: filename, rel: 'noreferrer', target: '_blank' });
  document.body.append(link);
  link.click();
  link.remove();
}

/** Puts a text on the clipboard with its looks, where the clipboard takes them. */
async function copyRichText(html: string, text: string): Promise<void> {
  try {
    const forms = { 'text/html': html, 'text/plain': text };
    const blobs = Object.entries(forms).map(([type, form]) => [type, new Blob([form], { type })]);
    await navigator.clipboard.write([new ClipboardItem(Object.fromEntries(blobs))]);
  } catch {
    await copyText(text);
  }
}

async function copySummary(detail: MomentDetail): Promise<void> {
  const { summaryHtml, summaryPlainText } =
    await import('#features/summary/export/clipboardSummary.ts');
  await copyRichText(summaryHtml(detail), summaryPlainText(detail));
}

async function copyTranscript(detail: MomentDetail): Promise<void> {
  const { transcriptHtml, transcriptText } =
    await import('#features/summary/export/transcriptExport.ts');
  const label = t('detail.transcriptTab');
  await copyRichText(transcriptHtml(detail, label), transcriptText(detail, label));
}

/** Has files made of a moment and brings them to the user, one at a time. */
export function useDetailExports(
  id: number,
  content: 'summary' | 'transcript',
  detail?: MomentDetail,
) {
  const show = useToast();
  const report = useErrorToast();
  const [, run] = useOneAtATime();
  /** An empty file, or a refusal, would leave the user wondering. */
  function lacksSummary(what: ExportInput['content_type']): boolean {
    const isMissing = what === 'summary' && detail !== undefined && !hasSummaryContent(detail);
    if (isMissing) show(t('detail.noSummary'), 'error');
    return isMissing;
  }
  const exportFile = (what: ExportInput['content_type'], format: ExportInput['format']) =>
    run(async () => {
      if (lacksSummary(what)) return;
      try {
        const { download, complete } = await authorizeExport(id, what, format);
        startDownload(download.download_url, download.artifact.filename);
        complete();
      } catch (failure) {
        if (errorCode(failure) === 'EXPORT_TOO_LONG') show(t('detail.exportTooLong'), 'error');
        else report(failure);
      }
    });
  return {
    exportMarkdown: () => exportFile(content, 'markdown'),
    exportWord: () => exportFile(content, 'docx'),
    exportLongImage: () => exportFile(content, 'long_image'),
    exportPdf: () => exportFile(content, 'pdf'),
    exportAudio: () => exportFile('audio', 'source_media'),
    async copyFullContent() {
      if (!detail || lacksSummary(content)) return;
      try {
        await (content === 'summary' ? copySummary(detail) : copyTranscript(detail));
        show(t('detail.fullCopied'), 'success');
      } catch {
        show(t('common.copyFailed'), 'error');
      }
    },
  };
}
