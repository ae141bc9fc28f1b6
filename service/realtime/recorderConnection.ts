import { WebSocket } from 'ws';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import { RealtimeTranscribeServerMessageSchema } from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { EventLog } from '../core/eventLog.ts';
import { sendSocketMessage } from '../core/socketMessages.ts';
import type { Message } from './sampleTranscriber.ts';

/** Sends messages to the device that records. Transcribed lines wait while the device has no connection. */
export class RecorderConnection {
  #socket?: WebSocket;
  #sequence = 0n;
  #waitingLines: Message[] = [];
  /** Messages that `sendAfter` holds back until its work has succeeded. */
  #uncommitted?: Message[];

  constructor(private readonly events: EventLog<RunEvent>) {}

  get isConnected() {
    return this.#socket?.readyState === WebSocket.OPEN;
  }

  /** Replaces the connection to the device. Sends `greetings` first, and then the lines that have waited. */
  connect(socket: WebSocket, greetings: Message[]) {
    this.close();
    this.#socket = socket;
    this.#sequence = 0n;
    for (const message of [...greetings, ...this.#waitingLines.splice(0)]) this.send(message);
    void this.#followRun(socket);
  }

  /** Runs the work, and sends its messages only if the work succeeds. */
  sendAfter<Result>(work: () => Result): Result {
    const messages: Message[] = (this.#uncommitted = []);
    let result: Result;
    try {
      result = work();
    } finally {
      this.#uncommitted = undefined;
    }
    for (const message of messages) this.send(message);
    return result;
  }

  /** Sends a message, or stores it until it may be sent. Without a connection, only transcribed lines are stored. */
  send = (event: Message) => {
    if (this.#uncommitted) this.#uncommitted.push(event);
    else if (this.isConnected) {
      const sequence = (this.#sequence += 1n);
      sendSocketMessage(this.#socket!, RealtimeTranscribeServerMessageSchema, { sequence, event });
    } else if (event?.case === 'transcribe') this.#waitingLines.push(event);
  };

  close() {
    this.#socket?.close(1000);
  }

  /** Sends the current live summary, and then each change of the summary and the speakers. */
  async #followRun(socket: WebSocket) {
    const { events, last } = this.events;
    const summary = events.find(({ event }) => event.case === 'liveSummary');
    const lastReceived = summary ? Number(summary.sequence) - 1 : last;
    for await (const event of this.events.follow(lastReceived)) {
      if (this.#socket !== socket || !this.isConnected) return;
      const isSent = event.event.case === 'liveSummary' || event.event.case === 'speakerMapUpdated';
      if (isSent) this.send({ case: 'summaryEvent', value: event });
    }
  }
}
