import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { SummaryCapabilities } from '#features/summary/capabilities/summaryCapabilities.ts';
import { useNativeBackAction } from '#routing/nativeBack.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { AutoWindowedList } from '#ui/list/AutoWindowedList.tsx';
import type { ListHandle } from '#ui/list/listProps.ts';
import type { EditableTranscript } from '../../transcripts/editableTranscript.ts';
import type { TranscriptDraftRow } from './diffTranscriptRows.ts';
import { TranscriptBatchRow } from './TranscriptBatchRow.tsx';
import { TranscriptRewrite } from './TranscriptRewrite.tsx';
import { useTranscriptBatch } from './useTranscriptBatch.ts';
import './transcriptEdit.css';

export interface TranscriptBatchEditorProps {
  momentId: number;
  summaryRunId?: string;
  transcript: EditableTranscript;
  capabilities: SummaryCapabilities;
  /** The line that the user was reading. */
  firstSegmentId?: string;
  onDone: () => void;
}

const keyOf = ({ key }: TranscriptDraftRow): string => key;

/** Offers a new summary once the transcript says something else. */
function RegenerateOffer({ batch }: { batch: ReturnType<typeof useTranscriptBatch> }) {
  const { t } = useTranslation();
  return (
    <section className="vl-card grid w-full gap-3 p-4 text-sm">
      <output>
        <strong className="block">{t('detail.transcriptSaved')}</strong>
        <span className="text-muted">{t('detail.transcriptSavedHint')}</span>
      </output>
      <div className="flex flex-wrap gap-2">
        <Button size="sm" loading={batch.busy} onClick={() => void batch.regenerate()}>
          {t('detail.regenerateSummary')}
        </Button>
        <Button size="sm" variant="ghost" disabled={batch.busy} onClick={batch.postpone}>
          {t('detail.regenerateLater')}
        </Button>
      </div>
    </section>
  );
}

/** All lines of a transcript as fields, which are saved together. */
export function TranscriptBatchEditor({
  capabilities,
  firstSegmentId,
  onDone,
  ...input
}: TranscriptBatchEditorProps) {
  const { t } = useTranslation();
  const batch = useTranscriptBatch({ ...input, onDone });
  const { rows, runId, revision, busy } = batch;
  const [rewritten, setRewritten] = useState<string>();
  const most = capabilities.max_transcript_segments;
  const isTooLong = most > 0 && rows.length > most;
  useNativeBackAction(!busy, onDone);

  const list = useRef<ListHandle>(null);
  const goToFirst = useEffectEvent(() => {
    const index = rows.findIndex(({ segment_id }) => segment_id === firstSegmentId);
    if (index > 0) list.current!.scrollToIndex(index);
  });
  useEffect(() => goToFirst(), []);

  return (
    <div className="grid max-w-3xl gap-4">
      <header className="vl-transcript-batch__header">
        <h2 className="mr-auto text-sm font-semibold">
          {t('detail.transcriptEditing', { n: rows.length })}
        </h2>
        <Button size="sm" variant="ghost" disabled={busy} onClick={onDone}>
          {t('common.cancel')}
        </Button>
        <Button
          size="sm"
          loading={busy}
          disabled={!batch.isChanged || isTooLong}
          onClick={() => void batch.save()}
        >
          {t('common.save')}
        </Button>
        {(isTooLong || batch.hasEmptyLine) && (
          <p role="alert" className="w-full text-sm text-danger">
            {isTooLong
              ? t('detail.transcriptTooManySegments', { n: most })
              : t('detail.transcriptEmptySegment')}
          </p>
        )}
        {batch.isSaved && !batch.isChanged && <RegenerateOffer batch={batch} />}
      </header>
      <AutoWindowedList
        handleRef={list}
        items={rows}
        itemKey={keyOf}
        pinnedIndex={rewritten ? rows.findIndex(({ key }) => key === rewritten) : undefined}
        renderItem={(row) => {
          const { key, segment_id, text } = row;
          const canRewrite = capabilities.inline_edit_supported && runId && segment_id;
          return (
            <TranscriptBatchRow
              row={row}
              disabled={busy}
              isOnly={rows.length === 1}
              onWrite={(next) => batch.write(key, next)}
              onInsertBelow={() => batch.insertBelow(key)}
              onRemove={() => batch.remove(key)}
              onRewrite={
                canRewrite ? () => setRewritten(key === rewritten ? undefined : key) : undefined
              }
              rewrite={
                canRewrite && key === rewritten ? (
                  <TranscriptRewrite
                    text={text}
                    target={{
                      kind: 'transcript',
                      run_id: runId,
                      segment_id,
                      expected_transcript_revision: revision,
                    }}
                    onApply={(next) => {
                      batch.write(key, next);
                      setRewritten(undefined);
                    }}
                  />
                ) : undefined
              }
            />
          );
        }}
      />
    </div>
  );
}
