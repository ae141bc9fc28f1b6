import type { DescMessage } from '@bufbuild/protobuf';
import { create, type FieldInfo } from '#schema/runtime.ts';

/** A message that is walked without knowing its type. */
export type AnyMessage = Record<string, unknown>;

interface Choice {
  case?: string;
  value?: unknown;
}

/** Which member of the group is set. */
export const chosenMember = (message: AnyMessage, oneof: string): string | undefined =>
  (message[oneof] as Choice | undefined)?.case;

export function readMember(message: AnyMessage, { oneof, jsonName }: FieldInfo): unknown {
  if (!oneof) return message[jsonName];
  const choice = message[oneof] as Choice | undefined;
  return choice?.case === jsonName ? choice.value : undefined;
}

export function writeMember(
  message: AnyMessage,
  { oneof, jsonName }: FieldInfo,
  value: unknown,
): void {
  if (oneof) message[oneof] = { case: jsonName, value };
  else message[jsonName] = value;
}

export const emptyMessage = (type: DescMessage): AnyMessage => create(type) as AnyMessage;
