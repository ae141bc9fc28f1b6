import type { DescMessage, MessageShape } from '@bufbuild/protobuf';
import { fromJson, toJson } from '#schema/runtime.ts';

/** What the owner knows of the people in a message, beside their names, and of the devices that heard them. */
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

/** The message as it is shown to people without an account. What is left of it may be changed on the way. */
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
