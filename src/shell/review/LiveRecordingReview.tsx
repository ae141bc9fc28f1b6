/*
 * Shows a recording from the meeting store as a transcript under a header. The item names the
 * recording by its key; phase, project and lines come from the store, so they change while the
 * pane is open. Without such a recording, the item's title and the empty state remain.
 */
import { useRef } from 'react';
import { LiveTranscriptPane } from '#features/live/transcript/LiveTranscriptPane.tsx';
import { useProjectNames } from '#features/projects/useProjectNames.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import type { ReviewItemOf } from '../layout/reviewItems.ts';
import { OpenMomentLink } from './OpenMomentLink.tsx';
import { ReviewHeader } from './ReviewHeader.tsx';

/**
 * Shared, so that missing segments don't give the transcript a new array on each render.
 */
const none: [] = [];

/** Shows the live transcript of a recording on this device. */
export function LiveRecordingReview({ item }: { item: ReviewItemOf<'liveRecording'> }) {
  const { t } = useTranslation();
  const nameOf = useProjectNames();
  const recording = useWorkspaceMeetingStore(({ recordings }) => recordings[item.recordingKey]);
  // An unknown key gives undefined, and the empty object then stands in for it: no phase, no
  // project and no lines.
  const { phase, project, momentId, segments = none, partial } = recording ?? {};
  const scrollRef = useRef<HTMLDivElement>(null);
  // The second argument is true only while there is neither a segment nor a partial one.
  const scrollFollow = useScrollFollow(scrollRef, segments.length === 0 && !partial);
  return (
    <div className="flex h-full flex-col">
      <ReviewHeader title={item.title}>
        {phase && <span>{t(`ui2.shell.meeting.${phase}`)}</span>}
        {project && <span>{nameOf(project)}</span>}
        {phase === 'ended' && momentId !== undefined && <OpenMomentLink id={momentId} />}
      </ReviewHeader>
      <LiveTranscriptPane
        segments={segments}
        partialSegment={partial}
        live={phase === 'live'}
        heardHere
        empty={<EmptyState compact icon={AudioLinesIcon} title={t('ui2.shell.meeting.notReady')} />}
        scrollRef={scrollRef}
        follow={scrollFollow}
        className="flex-1 rounded-none border-0 border-t"
      />
    </div>
  );
}
