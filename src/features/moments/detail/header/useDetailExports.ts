import { finishDocumentEditing, withDocumentLock } from '#ui/saving/documentTurns.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { saveFile } from '#hosts/fileDownload.ts';
import { isIosShell } from '#hosts/iosShell.ts';
import { loadFile } from '#transport/calls/loadFile.ts';
import { authorizeExport } from '#features/summary/export/authorizeExport.ts';
import type { ExportInput } from '#features/summary/export/calls.ts';
import { t } from '#i18n/texts.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { withMomentTranscript } from '#models/transcripts/withMomentTranscript.ts';
import { copyFormattedText } from '#ui/environment/copyText.ts';
import { useMomentStore } from '../../momentStore.ts';
import { openDetail } from '../../store/state.ts';
import { transcriptTurn } from '../../transcript/edit/transcriptSaver.ts';
import { hasSummaryContent, hasTranscriptContent, linesAwaited } from '../rules/content.ts';

/** The same text for a clipboard that keeps its looks, and for one that takes words only. */
interface CopiedText {
  html: string;
  plain: string;
}

async function summaryOf(detail: MomentDetail): Promise<CopiedText> {
  const { summaryHtml, summaryPlainText } =
    await import('#features/summary/export/clipboardSummary.ts');
  return { html: summaryHtml(detail), plain: summaryPlainText(detail) };
}

/** All of it, also while only its first lines are there. */
async function transcriptOf(detail: MomentDetail): Promise<CopiedText> {
  const [{ transcriptHtml, transcriptText }, whole] = await Promise.all([
    import('#features/summary/export/transcriptExport.ts'),
    detail.editable_transcript === undefined ? withMomentTranscript(detail) : detail,
  ]);
  if (whole.transcript_load_failed && !whole.transcript_text)
    throw new Error('The transcript could not be read');
  const label = t('detail.transcriptTab');
  return { html: transcriptHtml(whole, label), plain: transcriptText(whole, label) };
}

/** Copies what is read of a moment. */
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

/** The file has taken a while to be made, and an iPhone opens no window so long after the press. */
async function saveExport(address: string, filename: string): Promise<void> {
  if (isIosShell()) return saveFile(await loadFile(address), filename);
  const link = document.createElement('a');
  Object.assign(link, { href: address, download: filename, rel: 'noreferrer', target: '_blank' });
  document.body.append(link);
  link.click();
  link.remove();
}

/** Changes whenever a file of the moment would say something else. */
const stateOf = ({ moment, summary_document, editable_transcript }: MomentDetail): string =>
  JSON.stringify([
    moment.updated_at,
    moment.transcript_revision,
    summary_document?.revision,
    editable_transcript?.speaker_map_revision,
  ]);

/** Says what there is not, where a text is known to be missing. */
function missingText(what: ExportInput['content_type'], detail: MomentDetail) {
  if (what === 'summary') return hasSummaryContent(detail) ? undefined : 'detail.noSummary';
  const mayCome = linesAwaited(detail) || detail.transcript_load_failed;
  const isMissing = what === 'transcript' && !mayCome && !hasTranscriptContent(detail);
  return isMissing ? 'detail.noTranscript' : undefined;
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
  function lacksText(what: ExportInput['content_type']): boolean {
    const missing = detail && missingText(what, detail);
    if (missing) show(t(missing), 'error');
    return missing !== undefined;
  }
  /** Saves and closes the editors of these texts. Returns the moment with all that was written. */
  async function settled(shown: MomentDetail, texts = [content]): Promise<MomentDetail> {
    const turns = {
      summary: shown.summary_document?.document_id ?? '',
      transcript: transcriptTurn(id),
    };
    for (const text of texts) {
      await finishDocumentEditing(turns[text]);
      await withDocumentLock(turns[text], async () => {});
    }
    return openDetail(useMomentStore.getState(), id) ?? shown;
  }
  const exportFile = (what: ExportInput['content_type'], format: ExportInput['format']) =>
    run(async () => {
      if (lacksText(what)) return;
      try {
        const latest = detail && what !== 'audio' ? await settled(detail) : detail;
        const { download, complete } = await authorizeExport(
          id,
          what,
          format,
          latest && stateOf(latest),
        );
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
    /** Runs what shows the moment to others, once they would see it as it was written. */
    async beforeSharing(share: () => void) {
      try {
        if (detail) await settled(detail, ['summary', 'transcript']);
        share();
      } catch (failure) {
        report(failure);
      }
    },
    async copyFullContent() {
      if (!detail || lacksText(content)) return;
      try {
        await copyMoment(settled(detail), content);
        show(t('detail.fullCopied'), 'success');
      } catch {
        show(t('common.copyFailed'), 'error');
      }
    },
  };
}
