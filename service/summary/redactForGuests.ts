import type { DescMessage, MessageShape } from '@bufbuild/protobuf';
import { fromJson, toJson } from '#schema/runtime.ts';

/** Fields that only the owner may see: data about speakers apart from their names, and the recording device. */
const ownersOnly = new Set([
  'subject',
  'voiceprint',
  'voiceprintResolution',
  'voiceprintSuggestions',
  'discoveredVoiceprints',
  'diarizationConfidence',
  'relationId',
  'personId',
  'userId',
  'assigneeUserId',
  'ownerUserId',
  'capturePresence',
]);

/** Returns the message without the fields that guests may not see. `change` can replace each remaining value. */
export function redactForGuests<Type extends DescMessage>(
  type: Type,
  message: MessageShape<Type>,
  change = (value: unknown) => value,
): MessageShape<Type> {
  const json = JSON.stringify(toJson(type, message));
  const shown: unknown = JSON.parse(json, (name, value: unknown) =>
    ownersOnly.has(name) ? undefined : change(value),
  );
  return fromJson(type, shown);
}
