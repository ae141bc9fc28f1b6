import type { MessageInitShape } from '@bufbuild/protobuf';
import type { RunAsrSegmentSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import type { RecordingAudioSegment } from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { RealtimeTranscribeServerMessageSchema } from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { TranscribeEventSchema } from '#schema/vorlane/recording/v1/transcribe_pb.ts';
import type { Store } from '../store.ts';
import { EventLog } from '../ground/eventLog.ts';
import { sampleLine } from '../sample/speech.ts';
import { liveSummary } from '../summary/liveRuns.ts';
import { linesIn } from '../summary/runEvents.ts';
import { Hearing, type Stretch, wordsOf } from './hearing.ts';

type Message = MessageInitShape<typeof RealtimeTranscribeServerMessageSchema>['event'];
type Transcript = MessageInitShape<typeof TranscribeEventSchema>['payload'];
type Line = MessageInitShape<typeof RunAsrSegmentSchema>;

/** Listens to a recording and writes down a sample sentence for each stretch of speech. */
export class Listener {
  /** What the recorder is told, from the first message on. */
  readonly told = new EventLog<Message>();
  readonly #hearing = new Hearing();
  readonly #lines: TranscriptSegment[];
  /** What the recorder has read of the line that is still spoken. */
  #begun = '';

  constructor(
    private readonly store: Store,
    private readonly uid: number,
    private readonly sessionId: string,
    private readonly runId: string,
  ) {
    this.#lines = linesIn(store.runEvents.of(runId).events);
  }

  tell(message: Message) {
    this.told.add(message);
  }

  /** Hears the next sound, which ends at that time of the recording. */
  hear(sound: Uint8Array, { segmentId, sampleRate }: RecordingAudioSegment, endMs: number) {
    this.#write(this.#hearing.hear(sound, sampleRate, endMs), segmentId);
  }

  /** Writes down the last words. */
  end() {
    this.#write(this.#hearing.end());
    this.#transcribe({ case: 'completed', value: {} });
  }

  #write(stretch: Stretch | undefined, audioSegmentId?: string) {
    if (!stretch) return;
    const { text, ...about } = sampleLine(this.#lines.length);
    const startMs = BigInt(Math.round(stretch.startMs));
    const endMs = BigInt(Math.round(stretch.endMs));
    if (stretch.isOver) {
      const segmentId = `segment-${this.store.state.nextId('segment')}`;
      const value = { segmentId, text, startMs, endMs, ...about };
      this.#transcribe({ case: 'segment', value }, audioSegmentId);
      this.#note({ segmentId, text, startMs, durationMs: endMs - startMs, ...about });
      return;
    }
    const begun = wordsOf(text, stretch);
    if (begun === this.#begun) return;
    this.#begun = begun;
    this.#transcribe(
      { case: 'partial', value: { text: begun, startMs, endMs, ...about } },
      audioSegmentId,
    );
  }

  #transcribe(payload: Transcript, audioSegmentId?: string) {
    const sequence = BigInt(this.told.events.length + 1);
    const value = { sessionId: this.sessionId, sequence, audioSegmentId, payload };
    this.tell({ case: 'transcribe', value });
  }

  /** Notes a line for those who follow the run, and sums up anew. */
  #note(value: Line) {
    const { uid, runId, sessionId } = this;
    const { runEvents } = this.store;
    runEvents.add(uid, runId, { case: 'asrFinal', value });
    this.#lines.push(...linesIn(runEvents.of(runId).events.slice(-1)));
    const summary = { sessionId, ...liveSummary(this.#lines) };
    runEvents.add(uid, runId, { case: 'liveSummary', value: summary });
    this.tell({ case: 'liveSummary', value: summary });
  }
}
