import type { DescMessage, Message } from '@bufbuild/protobuf';
import { fromJson, toJson } from '#schema/runtime.ts';
import {
  RecordingAudioCursorSchema,
  RecordingAudioSegmentSchema,
} from '#schema/vorlane/recording/v1/audio_pb.ts';
import { RecordingControlSchema } from '#schema/vorlane/recording/v1/control_pb.ts';
import { AttachRealtimeRecordingRequestSchema } from '#schema/vorlane/recording/v1/service_pb.ts';
import { RealtimeTranscribeClientMessageSchema } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { RealtimeRecordingSnapshotSchema } from '#schema/vorlane/recording/v1/state_pb.ts';
import type { KeptRecording } from './keptRecording.ts';
import type { StoredRecording } from './storedRecording.ts';

/** The fields that are messages of the service's protocol. They are stored as JSON. */
const messages = {
  segment: RecordingAudioSegmentSchema,
  cursor: RecordingAudioCursorSchema,
  snapshot: RealtimeRecordingSnapshotSchema,
  start: RealtimeTranscribeClientMessageSchema,
  pendingControl: RecordingControlSchema,
  pendingAttach: AttachRealtimeRecordingRequestSchema,
  stopRecoveryDurable: RecordingAudioCursorSchema,
} satisfies Partial<Record<keyof KeptRecording, DescMessage>>;

type MessageName = keyof typeof messages;
const messageNames = Object.keys(messages) as MessageName[];

/** Returns a function that creates the stored record of a recording, and converts only changed messages to JSON. */
export function recordMaker(): (kept: KeptRecording) => StoredRecording {
  const made: Partial<Record<MessageName, { message: Message; json: unknown }>> = {};
  const jsonOf = (name: MessageName, message: Message): unknown => {
    if (made[name]?.message !== message)
      made[name] = { message, json: toJson(messages[name] as DescMessage, message) };
    return made[name]!.json;
  };
  return (kept) => {
    const record: StoredRecording = {
      ...kept,
      generation: String(kept.generation),
      transportSequence: String(kept.transportSequence),
    };
    for (const name of messageNames) {
      const message = kept[name];
      if (message) record[name] = jsonOf(name, message);
    }
    return record;
  };
}

/** Converts the messages of a stored recording from JSON. Throws if one of them is damaged. */
export function messagesOf(record: StoredRecording): Partial<Pick<KeptRecording, MessageName>> {
  const stored = messageNames.filter((name) => record[name] !== undefined);
  const read = (name: MessageName) =>
    fromJson(messages[name] as DescMessage, record[name], { lenient: true });
  return Object.fromEntries(stored.map((name) => [name, read(name)]));
}
