import { authorizeExport } from '#features/summary/export/authorizeExport.ts';
import type { ExportInput } from '#features/summary/export/calls.ts';
import { summaryHtml, summaryPlainText } from '#features/summary/export/clipboardSummary.ts';
import { transcriptHtml, transcriptText } from '#features/summary/export/transcriptExport.ts';
import { saveFile } from '#hosts/fileDownload.ts';
import { isIosShell } from '#hosts/iosShell.ts';
import { t } from '#i18n/texts.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { withMomentTranscript } from '#models/transcripts/withMomentTranscript.ts';
import { loadFile } from '#transport/calls/loadFile.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { copyFormattedText } from '#ui/environment/copyText.ts';
import { finishDocumentEditing, withDocumentLock } from '#ui/saving/documentTurns.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import { openDetail } from '../../store/state.ts';
import { transcriptDocumentId } from '../../transcript/edit/transcriptSaver.ts';
import { hasSummaryContent, hasTranscriptContent, areLinesLoading } from '../rules/content.ts';

/** A text for the clipboard, with and without formatting. */
interface CopiedText {
  html: string;
  plain: string;
}

const summaryOf = (detail: MomentDetail): CopiedText => ({
  html: summaryHtml(detail),
  plain: summaryPlainText(detail),
});

/** Returns the whole transcript. If only its first lines are loaded, the rest is loaded first. */
async function transcriptOf(detail: MomentDetail): Promise<CopiedText> {
  const isWhole = detail.editable_transcript !== undefined;
  const whole = isWhole ? detail : await withMomentTranscript(detail);
  if (whole.transcript_load_failed && !whole.transcript_text)
    throw new Error('The transcript could not be read');
  const label = t('detail.transcriptTab');
  return { html: transcriptHtml(whole, label), plain: transcriptText(whole, label) };
}

async function copyMoment(
  detail: Promise<MomentDetail>,
  content: 'summary' | 'transcript',
): Promise<void> {
  const copied = detail.then(content === 'summary' ? summaryOf : transcriptOf);
  await copyFormattedText(
    copied.then(({ plain }) => plain),
    copied.then(({ html }) => html),
  );
}

/**
 * Saves an exported file. The iOS app downloads the file itself, because iOS opens no new window so long after the
 * click.
 */
async function saveExport(address: string, filename: string): Promise<void> {
  if (isIosShell()) return saveFile(await loadFile(address), filename);
  const link = document.createElement('a');
  Object.assign(link, { href: address, download: filename, rel: 'noreferrer', target: '_blank' });
  document.body.append(link);
  link.click();
  link.remove();
}

/** Returns a text that changes whenever the content of the moment changes. */
const contentVersion = ({ moment, summary_document, editable_transcript }: MomentDetail): string =>
  JSON.stringify([
    moment.updated_at,
    moment.transcript_revision,
    summary_document?.revision,
    editable_transcript?.speaker_map_revision,
  ]);

/** Returns the key of an error message if the moment has no text to export. */
function missingTextError(what: ExportInput['content_type'], detail?: MomentDetail) {
  if (!detail || what === 'audio') return undefined;
  if (what === 'summary') return hasSummaryContent(detail) ? undefined : 'detail.noSummary';
  // The service may have lines that haven't loaded here.
  const mayExist = areLinesLoading(detail) || detail.transcript_load_failed;
  return mayExist || hasTranscriptContent(detail) ? undefined : 'detail.noTranscript';
}

/** Saves and closes the open editors of the given texts. Returns the moment with all edits. */
async function saveOpenEditors(
  shown: MomentDetail,
  texts: readonly ('summary' | 'transcript')[],
): Promise<MomentDetail> {
  const { id } = shown.moment;
  const documentIds = {
    summary: shown.summary_document?.document_id ?? '',
    transcript: transcriptDocumentId(id),
  };
  for (const text of texts) {
    await finishDocumentEditing(documentIds[text]);
    // Changes without an editor, such as ticks, may still be being saved. Their lock is free afterwards.
    await withDocumentLock(documentIds[text], async () => {});
  }
  return openDetail(useMomentStore.getState(), id) ?? shown;
}

/** Returns functions that export a moment. Only one export runs at a time. */
export function useDetailExports(
  id: number,
  content: 'summary' | 'transcript',
  detail?: MomentDetail,
) {
  const show = useToast();
  const report = useErrorToast();
  const [, run] = useOneAtATime();
  const exportFile = (what: ExportInput['content_type'], format: ExportInput['format']) =>
    run(async () => {
      const error = missingTextError(what, detail);
      if (error) {
        show(t(error), 'error');
        return;
      }
      try {
        const saved = detail && what !== 'audio' ? await saveOpenEditors(detail, [what]) : detail;
        const version = saved && contentVersion(saved);
        const { download, complete } = await authorizeExport(id, what, format, version);
        await saveExport(download.download_url, download.artifact.filename);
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
    /** Saves all edits before calling `share`, so that other people see the newest text. */
    async beforeSharing(share: () => void) {
      try {
        if (detail) await saveOpenEditors(detail, ['summary', 'transcript']);
        share();
      } catch (failure) {
        report(failure);
      }
    },
    async copyFullContent() {
      if (!detail) return;
      const error = missingTextError(content, detail);
      if (error) {
        show(t(error), 'error');
        return;
      }
      try {
        await copyMoment(saveOpenEditors(detail, [content]), content);
        show(t('detail.fullCopied'), 'success');
      } catch {
        show(t('common.copyFailed'), 'error');
      }
    },
  };
}
