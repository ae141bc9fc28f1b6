import { WebSocket } from 'ws';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import { RealtimeTranscribeServerMessageSchema } from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { EventLog } from '../core/eventLog.ts';
import { sendSocketMessage } from '../core/socketMessages.ts';
import type { Message } from './sampleTranscriber.ts';

/** What the device that records is told over its connection. What comes while it has none waits for the next. */
export class RecorderConnection {
  #socket?: WebSocket;
  #sequence = 0n;
  #waiting: Message[] = [];
  /** What a piece of work has to tell that is not done yet. */
  #held?: Message[];

  constructor(private readonly events: EventLog<RunEvent>) {}

  get isConnected() {
    return this.#socket?.readyState === WebSocket.OPEN;
  }

  /** Takes the place of an earlier connection, and begins with how everything stands. */
  connect(socket: WebSocket, greetings: Message[]) {
    this.close();
    this.#socket = socket;
    this.#sequence = 0n;
    for (const message of [...greetings, ...this.#waiting.splice(0)]) this.tell(message);
    void this.#followRun(socket);
  }

  /** Tells only at its end what the work has to tell: if that fails, it has not happened. */
  tellAfter<Result>(work: () => Result): Result {
    const held: Message[] = (this.#held = []);
    let result: Result;
    try {
      result = work();
    } finally {
      this.#held = undefined;
    }
    for (const message of held) this.tell(message);
    return result;
  }

  tell = (message: Message) => {
    if (this.#held) this.#held.push(message);
    else if (this.isConnected) {
      this.#sequence += 1n;
      const about = { sequence: this.#sequence, event: message };
      sendSocketMessage(this.#socket!, RealtimeTranscribeServerMessageSchema, about);
    } else if (message?.case === 'transcribe') this.#waiting.push(message);
  };

  close() {
    this.#socket?.close(1000);
  }

  /** Tells the live summary and the speakers, beginning with the summary as it is. */
  async #followRun(socket: WebSocket) {
    const { events, last } = this.events;
    const summary = events.find(({ event }) => event.case === 'liveSummary');
    for await (const event of this.events.follow(summary ? Number(summary.sequence) - 1 : last)) {
      if (this.#socket !== socket || !this.isConnected) return;
      const isTold = event.event.case === 'liveSummary' || event.event.case === 'speakerMapUpdated';
      if (isTold) this.tell({ case: 'summaryEvent', value: event });
    }
  }
}
