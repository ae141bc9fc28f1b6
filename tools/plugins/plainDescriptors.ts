/*
 * Rewrites generated Protobuf modules during a build so that they hold compact text instead of an
 * encoded file description. The transform finds the base64 argument of `fileDesc`,
 * `plainDescription` decodes it and turns each message and enum into one line of text, and a
 * `describedFile` call with these texts takes its place. A description that the short form can't
 * hold leaves its module unchanged.
 */
import { fromBinary } from '@bufbuild/protobuf';
import {
  type DescriptorProto,
  type EnumDescriptorProto,
  FileDescriptorProtoSchema,
} from '@bufbuild/protobuf/wkt';
import type { Plugin } from 'vite';
import type { Members } from '../../schema/describedFile.ts';
import { moduleId } from './moduleId.ts';

/** Returns a function that writes a number only if it differs from the previous one plus 1. */
function numbering(first: number): (number: number) => string {
  // Holds the number expected next, so the returned function must run once per item, in order.
  // From 1, the numbers 1, 2, 5, 6 give only one text, `=5`.
  let next = first;
  return (number) => {
    const text = number === next ? '' : `=${number}`;
    next = number + 1;
    return text;
  };
}

function fieldsOf({ field, oneofDecl }: DescriptorProto, packageName: string): string {
  const numberText = numbering(1);
  const beginning = `.${packageName}.`;
  return field
    .map(({ name, number, type, label, typeName, proto3Optional, oneofIndex }, index) => {
      // Label 3 means repeated and gives a capital: a string, type 9, becomes `i` (96 + 9), a list
      // of strings `I` (64 + 9).
      const letter = String.fromCharCode((label === 3 ? 64 : 96) + type);
      // An unset `oneofIndex` reads as 0, like the first oneof, so only an own property proves
      // membership. Proto3 wraps each optional field in a oneof of its own, which `?` already
      // expresses.
      const isChoice = !proto3Optional && Object.hasOwn(field[index]!, 'oneofIndex');
      const choice = isChoice ? `@${oneofDecl[oneofIndex]!.name}` : '';
      const isNear = typeName.startsWith(beginning);
      const target = typeName && `:${isNear ? typeName.slice(beginning.length) : typeName}`;
      return `${letter}${name}${numberText(number)}${proto3Optional ? '?' : ''}${choice}${target}`;
    })
    .join(' ');
}

function valuesOf({ value }: EnumDescriptorProto): string {
  const numberText = numbering(0);
  // Takes everything up to the last underscore of the first name. STAGE_NONE and STAGE_DONE,
  // numbered 0 and 1, give `STAGE_ NONE DONE`. If any name begins differently, all stay whole and
  // the text starts with a space.
  const [first = ''] = /^.*_/.exec(value[0]!.name) ?? [];
  const beginning = value.every(({ name }) => name.startsWith(first)) ? first : '';
  const rest = ({ name, number }: (typeof value)[0]) =>
    name.slice(beginning.length) + numberText(number);
  return [beginning, ...value.map(rest)].join(' ');
}

const isPlainMessage = ({ field, nestedType, enumType }: DescriptorProto): boolean =>
  enumType.length === 0 &&
  field.every(({ jsonName, options }) => !jsonName && !options) &&
  nestedType.every((entry) => entry.options?.mapEntry && isPlainMessage(entry));

/**
 * Converts a generated description of messages into the arguments of `describedFile`. Returns undefined if the short
 * form can't contain all of it.
 */
export function plainDescription(
  base64: string,
): [name: string, packageName: string, messages: Members, enums: Members] | undefined {
  const file = fromBinary(FileDescriptorProtoSchema, Buffer.from(base64, 'base64'));
  const isPlain = file.syntax === 'proto3' && file.extension.length + file.service.length === 0;
  if (!isPlain || !file.messageType.every(isPlainMessage)) return undefined;
  const messages: Members = {};
  for (const message of file.messageType) {
    messages[message.name] = fieldsOf(message, file.package);
    // The key `Message.Entry` equals what `fieldsOf` leaves of the entry's type name after cutting
    // the package.
    for (const entry of message.nestedType)
      messages[`${message.name}.${entry.name}`] = fieldsOf(entry, file.package);
  }
  const enums = Object.fromEntries(file.enumType.map((each) => [each.name, valuesOf(each)]));
  return [file.name, file.package, messages, enums];
}

/**
 * Replaces the generated descriptions of messages with short texts, which are parsed only when they are needed. This
 * makes the start faster.
 */
export const plainDescriptors = (): Plugin => ({
  name: 'plain-descriptors',
  apply: 'build',
  enforce: 'post',
  transform: {
    filter: { code: 'fileDesc("', id: /\/schema\/generated\/|\/protobuf\/.*\/wkt\// },
    handler(code) {
      const [call, base64] = /fileDesc\("([^"]*)"/.exec(code)!;
      const description = plainDescription(base64!);
      if (!description) return undefined;
      // Ends without a closing parenthesis, because the rest of the generated call follows it.
      const begun = `describedFile(${description.map((part) => JSON.stringify(part)).join()}`;
      const described = code
        .replace(call, () => begun)
        .replace(/\b(?:describedFile|messageDesc|enumDesc)\([^()]*\)/g, 'later(() => $&)');
      const source = JSON.stringify(moduleId('schema/describedFile.ts'));
      return `import { describedFile, later } from ${source};${described}`;
    },
  },
});
