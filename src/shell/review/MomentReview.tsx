/*
 * Shows a moment in the review pane: title, date, a player if there is a recording, summary and
 * transcript. The outer component loads the moment and leaves waiting and failure to LoadedView;
 * the inner one renders only with a loaded detail. The cited segment ids lead to the first cited
 * line, which decides where the list scrolls and where the player starts. A new seq on the item
 * asks for both again, even if the citation is the same.
 */
import { type ReactNode, useEffect, useMemo, useRef } from 'react';
import {
  RecordingPlayer,
  type RecordingPlayerHandle,
} from '#features/moments/playback/RecordingPlayer.tsx';
import { formatDate } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isTextSourcedDetail } from '#models/moments/textSource.ts';
import type { ListHandle } from '#ui/list/listProps.ts';
import { WindowedList } from '#ui/list/WindowedList.tsx';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import type { ReviewItemOf } from '../layout/reviewItems.ts';
import { OpenMomentLink } from './OpenMomentLink.tsx';
import { ReviewHeader } from './ReviewHeader.tsx';
import { ReviewSkeleton } from './ReviewStandIn.tsx';
import { TranscriptLine } from './TranscriptLine.tsx';
import { useReviewedMoment } from './useReviewedMoment.ts';

type MomentItem = ReviewItemOf<'moment'>;

/** Shows a moment, and scrolls to the cited lines of its transcript. */
export function MomentReview({ item }: { item: MomentItem }) {
  const { t } = useTranslation();
  const loaded = useReviewedMoment(item.momentId);
  return (
    <LoadedView
      loaded={loaded}
      message={t('ui2.threadView.review.loadFailed')}
      placeholder={<ReviewSkeleton />}
    >
      {(detail) => <LoadedMoment item={item} detail={detail} onReload={loaded.reload} />}
    </LoadedView>
  );
}

interface LoadedMomentProps {
  item: MomentItem;
  detail: MomentDetail;
  /**
   * Comes from the hook that loaded the detail, so retrying the transcript goes through the same
   * loading.
   */
  onReload: () => Promise<void>;
}

function LoadedMoment({ item, detail, onReload }: LoadedMomentProps) {
  const { t } = useTranslation();
  const { moment, recording, editable_transcript, transcript_load_failed } = detail;
  // A missing transcript counts as an empty one, so the code below needs no checks for it.
  const segments = editable_transcript?.segments ?? [];
  // One line with a start or a duration above 0 is enough: a single line from 0 that lasts 800 ms
  // counts as timed. If all values are 0, the player starts at 0 whatever is cited.
  const timed = segments.some(({ start_ms, duration_ms = 0 }) => start_ms > 0 || duration_ms > 0);
  const written = isTextSourcedDetail(detail);
  // Without segmentIds the set is empty, and no line is marked as cited.
  const cited = useMemo(() => new Set(item.segmentIds), [item.segmentIds]);
  // Goes by the order of the transcript, not of the citation: for lines a, b, c and the ids c, b
  // this is 1. It is -1 if no cited line is found; segments[-1] is then undefined, so the link
  // names no segment.
  const firstCited = segments.findIndex(({ segment_id }) => cited.has(segment_id));
  // Filled only if there is a recording. Lines get onPlay under the same condition, so the player
  // exists when they seek.
  const player = useRef<RecordingPlayerHandle>(null);
  const transcript = useRef<ListHandle>(null);
  // The effect doesn't read item.seq, but lists it so that opening the same citation again scrolls
  // again. A reload that leaves the index of the first cited line unchanged doesn't move the list.
  useEffect(() => {
    // This also covers an empty transcript, for which no list is drawn and the ref stays null.
    if (firstCited < 0) return undefined;
    // The list has to measure itself before it can scroll, so wait for the next frame.
    const frame = requestAnimationFrame(() => transcript.current!.scrollToIndex(firstCited));
    // Without this, the callback could run after the list is gone and fail on the empty ref.
    return () => cancelAnimationFrame(frame);
  }, [firstCited, item.seq]);

  return (
    <div className="flex h-full flex-col">
      <ReviewHeader title={moment.title || item.title}>
        <span>{formatDate(moment.occurred_at ?? moment.created_at)}</span>
        <OpenMomentLink id={moment.id} segmentId={segments[firstCited]?.segment_id} />
      </ReviewHeader>
      {recording && (
        <RecordingPlayer
          ref={player}
          momentId={moment.id}
          recording={recording}
          initialPositionMs={timed ? segments[firstCited]?.start_ms : 0}
          positionRequestId={item.seq}
          className="mx-5 mb-4 shrink-0"
        />
      )}
      <div className="min-h-0 flex-1 overflow-y-auto border-t border-line px-5 py-4">
        <Section title={t('ui2.threadView.review.summary')}>
          {moment.summary ? (
            <MarkdownView
              markdown={moment.summary}
              label={t('ui2.threadView.review.summary')}
              className="[&>*]:text-sm"
            />
          ) : (
            <p className="text-muted">{t('ui2.shell.review.noSummary')}</p>
          )}
        </Section>
        <Section title={t('ui2.threadView.review.transcript')}>
          {transcript_load_failed && <LoadFailedView variant="inline" onRetry={onReload} />}
          {!transcript_load_failed && segments.length === 0 && (
            <p className="text-muted">{t('ui2.threadView.review.noTranscript')}</p>
          )}
          {segments.length > 0 && (
            <WindowedList
              handleRef={transcript}
              items={segments}
              itemKey={({ segment_id }) => segment_id}
              renderItem={(segment) => (
                <TranscriptLine
                  segment={segment}
                  cited={cited.has(segment.segment_id)}
                  timed={timed}
                  written={written}
                  onPlay={
                    recording && (() => player.current!.seekTo(segment.start_ms, { play: true }))
                  }
                />
              )}
            />
          )}
        </Section>
      </div>
    </div>
  );
}

/**
 * The gap lies above every section but the first, so a further section needs no spacing of its
 * own.
 */
const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className="not-first:mt-6">
    <h3 className="mb-2 text-xs font-semibold text-muted">{title}</h3>
    {children}
  </section>
);
