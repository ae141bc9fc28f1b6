import type { ServiceContext } from '../controller.ts';
import { RecorderConnection } from './recorderConnection.ts';
import { SampleTranscriber } from './sampleTranscriber.ts';

/** A recording whose sound the service is receiving. */
interface LiveRecording {
  recorder: RecorderConnection;
  transcriber: SampleTranscriber;
}

/** The connections and transcribers of running recordings. After a restart, they continue from the stored lines. */
export class LiveRecordings {
  readonly #recordings = new Map<string, LiveRecording>();

  constructor(private readonly context: ServiceContext) {}

  /** Returns the connection to the device, or undefined if the device hasn't connected since the last restart. */
  recorderOf = (id: string): RecorderConnection | undefined => this.#recordings.get(id)?.recorder;

  get(uid: number, id: string): LiveRecording {
    const live = this.#recordings.get(id);
    if (live) return live;
    const { collections, runEvents } = this.context;
    const { runId } = collections.recordings.get(uid, id);
    return this.#restoreTranscriber(uid, id, new RecorderConnection(runEvents.of(runId)));
  }

  /** Creates a transcriber that continues after the stored lines. */
  #restoreTranscriber(uid: number, id: string, recorder: RecorderConnection): LiveRecording {
    const { runId } = this.context.collections.recordings.get(uid, id);
    const transcriber = new SampleTranscriber(this.context, uid, id, runId, recorder.send);
    const live = { recorder, transcriber };
    this.#recordings.set(id, live);
    return live;
  }

  /** Runs the work in one transaction. If the work fails, its changes in memory are undone, too. */
  transact<Result>(uid: number, id: string, work: (live: LiveRecording) => Result): Result {
    const { state, collections, runEvents } = this.context;
    const live = this.get(uid, id);
    try {
      return live.recorder.sendAfter(() => state.transact(() => work(live)));
    } catch (failure) {
      runEvents.refresh(collections.recordings.get(uid, id).runId);
      this.#restoreTranscriber(uid, id, live.recorder);
      throw failure;
    }
  }

  /** Closes the connection to the device of a recording that has ended. */
  end(id: string) {
    this.recorderOf(id)?.close();
    this.#recordings.delete(id);
  }
}
