import type { MessageInitShape } from '@bufbuild/protobuf';
import type { RunAsrSegmentSchema } from '#schema/agent/summary/v1/run_events_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import type { RecordingAudioSegment } from '#schema/vorlane/recording/v1/audio_pb.ts';
import type { RealtimeTranscribeServerMessageSchema } from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { TranscribeEventSchema } from '#schema/vorlane/recording/v1/transcribe_pb.ts';
import { sampleLine } from '../sample/speech.ts';
import type { Store } from '../store.ts';
import { liveSummary } from '../summary/liveSummary.ts';
import { lineBegunIn, linesIn } from '../summary/runEvents.ts';
import { SpeechDetector, type SpeechSpan, wordsOf } from './speechDetector.ts';

export type Message = MessageInitShape<typeof RealtimeTranscribeServerMessageSchema>['event'];
type Transcript = MessageInitShape<typeof TranscribeEventSchema>['payload'];
type Line = MessageInitShape<typeof RunAsrSegmentSchema>;

/**
 * Transcribes a recording. There is no speech recognition here, so a sample sentence is written for each uninterrupted
 * piece of speech.
 */
export class SampleTranscriber {
  readonly #detector;
  readonly #lines: TranscriptSegment[];
  /** Beginning of the current silence, in milliseconds since the beginning of the recording. */
  #spokenUntilMs;
  /** The words of the unfinished line that were last sent to the recorder. */
  #sentWords = '';
  #sequence = 0n;

  constructor(
    private readonly store: Store,
    private readonly uid: number,
    private readonly sessionId: string,
    private readonly runId: string,
    private readonly send: (message: Message) => void,
  ) {
    const { events } = store.runEvents.of(runId);
    this.#lines = linesIn(events);
    const { startMs: spokenAtMs = 0n, durationMs = 0n } = this.#lines.at(-1) ?? {};
    this.#spokenUntilMs = Number(spokenAtMs + durationMs);
    const begun = lineBegunIn(events);
    const startMs = Number(begun?.startMs);
    this.#detector = new SpeechDetector(
      begun && { startMs, endMs: startMs + Number(begun.durationMs) },
    );
  }

  /** Transcribes the next sound, which ends at `endMs`. Returns for how many milliseconds nobody has spoken. */
  transcribe(sound: Uint8Array, segment: RecordingAudioSegment, endMs: number) {
    const { mediaStartMs, sampleRate, segmentId } = segment;
    const speech = this.#detector.detect(sound, sampleRate, endMs);
    this.#write(speech, segmentId);
    const spokenUntilMs = speech?.endMs ?? this.#spokenUntilMs;
    this.#spokenUntilMs = Math.max(spokenUntilMs, Number(mediaStartMs));
    return endMs - this.#spokenUntilMs;
  }

  /** Completes the last line and the live summary. */
  end() {
    this.#write(this.#detector.end());
    this.#sendTranscript({ case: 'completed', value: {} });
    this.#updateSummary(true);
  }

  /** Sends and stores a line. While the person is still speaking, the line is unfinished. */
  #write(speech: SpeechSpan | undefined, audioSegmentId?: string) {
    if (!speech) return;
    const { text: sentence, ...about } = sampleLine(this.#lines.length);
    const text = speech.isOver ? sentence : wordsOf(sentence, speech);
    if (!speech.isOver && text === this.#sentWords) return;
    const begunMs = BigInt(Math.round(speech.startMs));
    // Subtitles identify a line by its start, so no two lines may start at the same time.
    const earliestMs = (this.#lines.at(-1)?.startMs ?? -1n) + 1n;
    const startMs = begunMs < earliestMs ? earliestMs : begunMs;
    const endMs = BigInt(Math.round(speech.endMs));
    const line = { text, startMs, ...about };
    const durationMs = endMs - startMs;
    if (!speech.isOver) {
      this.#sentWords = text;
      this.#sendTranscript({ case: 'partial', value: { ...line, endMs } }, audioSegmentId);
      const value = { ...line, durationMs };
      this.store.runEvents.add(this.uid, this.runId, { case: 'asrPartial', value });
      return;
    }
    const finished = { ...line, segmentId: `segment-${this.store.state.nextId('segment')}` };
    this.#sendTranscript({ case: 'segment', value: { ...finished, endMs } }, audioSegmentId);
    this.#storeLine({ ...finished, durationMs });
  }

  #sendTranscript(payload: Transcript, audioSegmentId?: string) {
    const sequence = (this.#sequence += 1n);
    const value = { sessionId: this.sessionId, sequence, audioSegmentId, payload };
    this.send({ case: 'transcribe', value });
  }

  /** Adds a line to the events of the run, and updates the live summary. */
  #storeLine(value: Line) {
    const { runEvents } = this.store;
    runEvents.add(this.uid, this.runId, { case: 'asrFinal', value });
    this.#lines.push(...linesIn(runEvents.of(this.runId).events.slice(-1)));
    this.#updateSummary();
  }

  #updateSummary(final = false) {
    const value = { sessionId: this.sessionId, ...liveSummary(this.#lines, final) };
    this.store.runEvents.add(this.uid, this.runId, { case: 'liveSummary', value });
  }
}
