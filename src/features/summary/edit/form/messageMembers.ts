import type { DescMessage } from '@bufbuild/protobuf';
import { create, type FieldInfo } from '#schema/runtime.ts';

/** A Protobuf message whose type is known only at run time. */
export type AnyMessage = Record<string, unknown>;

interface Choice {
  case?: string;
  value?: unknown;
}

/** Returns the name of the member that is set in a `oneof` group. */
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
