import type { MomentDetail } from '#records/moments/momentDetail.ts';
import { withMomentTranscript } from '#records/transcripts/withMomentTranscript.ts';
import { t } from '#texts/texts.ts';
import { copyText } from '#ui/environment/copyText.ts';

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
export async function copyMoment(
  detail: MomentDetail,
  content: 'summary' | 'transcript',
): Promise<void> {
  const copied = content === 'summary' ? summaryOf(detail) : transcriptOf(detail);
  const form = async (type: string, name: keyof CopiedText) =>
    new Blob([(await copied)[name]], { type });
  try {
    // The clipboard opens for a moment after the click only, so it gets the texts as promises.
    const forms = {
      'text/html': form('text/html', 'html'),
      'text/plain': form('text/plain', 'plain'),
    };
    await navigator.clipboard.write([new ClipboardItem(forms)]);
  } catch {
    await copyText((await copied).plain);
  }
}
