/*
 * Shows one record with a header, a tab switch and either its summary or its sample transcript.
 * The parent owns the chosen tab and the favourite mark, and this component only reports clicks on
 * them. The record about design gets the editable summary, and other records get a document built
 * from their short summary. The speaker directory works on a transcript of one segment made from
 * the same record, and its review click leads to the transcript tab.
 */
import { TranscriptSpeakerDirectory } from '#features/moments/transcript/TranscriptSpeakerDirectory.tsx';
import { SummaryDocumentCard } from '#features/summary/card/SummaryDocumentCard.tsx';
import { formatDateTime } from '#i18n/dates.ts';
import { formatClock } from '#i18n/formatClock.ts';
import type { Moment } from '#models/moments/moment.ts';
import { Button } from '#ui/base/Button.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { CopyIcon, StarIcon } from '#ui/icons/icons.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { designTalkId, designTalkSections, linesOf, plainSections } from './readingRecords.ts';
import { ReadingSpeakersEditor } from './ReadingSpeakersEditor.tsx';

/**
 * `as const` keeps the values as literals, so the type of a tab can be derived from this list.
 */
const tabs = [
  { value: 'summary', label: '纪要' },
  { value: 'transcript', label: '原文' },
] as const;

/**
 * A value added to the list becomes part of this type. `RecordDetail` shows the summary for any
 * value other than `transcript`, so a new tab also needs its own branch there.
 */
export type ReadingTab = (typeof tabs)[number]['value'];

/** The time between two lines of the transcript, in seconds. */
const lineStep = 124;

/** Returns a transcript with one segment, which names the only speaker of the record. */
const speakersOf = ({ id, summary = '' }: Moment) => ({
  run_id: `demo-${id}`,
  revision: 1,
  etag: 'demo',
  user_edited: false,
  segments: [
    {
      segment_id: `demo-${id}-speaker`,
      speaker_id: 'speaker-1',
      speaker_display_name: '主讲人',
      text: summary,
      start_ms: 0,
      duration_ms: 1000,
      origin: 'generated' as const,
    },
  ],
});

interface RecordDetailProps {
  record: Moment;
  /**
   * The tab is controlled from outside, so the parent can return to the summary when another
   * record is opened.
   */
  tab: ReadingTab;
  onTab: (tab: ReadingTab) => void;
  /**
   * The star button takes its label, its pressed state and its fill from this one flag, so they
   * can't disagree.
   */
  isFavourite: boolean;
  onFavourite: () => void;
}

/** Shows the summary or the transcript of a record, in one column. */
export function RecordDetail({ record, tab, onTab, isFavourite, onFavourite }: RecordDetailProps) {
  const showToast = useToast();
  // The summary and the duration are optional on a record. Without them, the copied text ends
  // after the title and the blank line, and the recording time is formatted from 0.
  const { id, title, summary = '', created_at, duration_sec = 0 } = record;
  // The two tabs are handled differently. The summary is only hidden, because unmounting it would
  // discard the edits that `ReadingSpeakersEditor` keeps in its state. The transcript has no state
  // here, so it is mounted just while its tab is active.
  const isTranscript = tab === 'transcript';

  // Copies the title and the short summary of the record, with a blank line between them, and not
  // the sections or their edits. The click handler drops the promise, so a failure has to be
  // caught here to reach the user.
  async function copy(): Promise<void> {
    try {
      await copyText(`${title}\n\n${summary}`);
      // The success message waits for the copy to finish. If copying throws, this line is skipped
      // and the error message is shown instead.
      showToast('已复制纪要摘要', 'success');
    } catch {
      showToast('未能复制，请稍后重试', 'error');
    }
  }
  // The times in the transcript are computed from the position of a line: the four lines of the
  // design record stand at 0, 124, 248 and 372 seconds. Each line's text is also its React key, so
  // the lines of one record must differ from each other.
  return (
    <article className="grid grid-cols-1 gap-6">
      <header className="flex flex-wrap items-start gap-x-3 gap-y-2">
        <div className="min-w-0 flex-1 basis-[16rem]">
          <h1 className="text-2xl font-semibold text-balance">{title}</h1>
          <p className="text-sm text-muted">{formatDateTime(created_at)}</p>
        </div>
        <div className="flex flex-wrap items-center gap-1 pointer-coarse:gap-3">
          <TranscriptSpeakerDirectory
            editable={speakersOf(record)}
            reviewActive={isTranscript}
            onReviewClick={() => onTab('transcript')}
          />
          <Button
            variant="ghost"
            size="icon-sm"
            tooltip
            aria-label={isFavourite ? '取消收藏' : '收藏纪要'}
            aria-pressed={isFavourite}
            onClick={onFavourite}
          >
            <StarIcon size={16} fill={isFavourite ? 'currentColor' : 'none'} />
          </Button>
          <Button
            variant="ghost"
            size="icon-sm"
            tooltip
            aria-label="复制纪要摘要"
            onClick={() => void copy()}
          >
            <CopyIcon size={16} />
          </Button>
        </div>
      </header>
      <div className="flex flex-wrap items-center gap-4">
        <SegmentedTabs label="内容" className="w-48" value={tab} tabs={tabs} onChange={onTab} />
        <span className="text-sm text-muted">录音 {formatClock(duration_sec)}</span>
      </div>
      <div hidden={isTranscript}>
        {id === designTalkId ? (
          <ReadingSpeakersEditor sections={designTalkSections} />
        ) : (
          <SummaryDocumentCard
            layout="single"
            showTableOfContents
            animateEntrance={false}
            document={{
              document_id: `demo-${id}`,
              revision: 1,
              title: '',
              language: '',
              sections: plainSections(record),
            }}
          />
        )}
      </div>
      {isTranscript && (
        <section aria-label="原文示例" className="grid grid-cols-1 gap-4">
          <p className="text-xs text-muted">原文示例 · 主讲人</p>
          {linesOf(record).map((line, index) => (
            <div key={line} className="grid gap-1">
              <time className="text-xs text-faint tabular-nums">
                {formatClock(lineStep * index)}
              </time>
              <p className="text-pretty">{line}</p>
            </div>
          ))}
        </section>
      )}
    </article>
  );
}
