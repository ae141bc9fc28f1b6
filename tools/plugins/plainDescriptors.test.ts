/*
 * Checks that shortened schema descriptions can be read back without loss. It loads the generated
 * modules, shortens the description of each file they export, rebuilds the file from that and
 * compares the facts of both.
 */
import { readdirSync } from 'node:fs';
import type { DescField, DescFile, DescMessage } from '@bufbuild/protobuf';
import { embedFileDesc } from '@bufbuild/protobuf/codegenv2';
import { file_google_protobuf_struct } from '@bufbuild/protobuf/wkt';
import { expect, test } from 'vitest';
import { describedFile, later } from '../../schema/describedFile.ts';
import { plainDescription } from './plainDescriptors.ts';

const folder = `${process.cwd()}/schema/generated/`;
const generated = await Promise.all(
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((path) => path.endsWith('_pb.ts'))
    .map((path) => import(/* @vite-ignore */ folder + path) as Promise<object>),
);
const files = [file_google_protobuf_struct, ...generated.flatMap(Object.values)].filter(
  (part: Partial<DescFile>): part is DescFile => part?.kind === 'file',
);

/**
 * `toEqual` ignores undefined properties, so these are left out of the comparison. Messages, enums
 * and oneofs are reduced to names, because messages can refer to each other in circles.
 */
const fieldFacts = (field: DescField) => ({
  ...field,
  proto: undefined,
  parent: undefined,
  getDefaultValue: undefined,
  toString: undefined,
  message: field.message?.typeName,
  enum: field.enum?.typeName,
  oneof: field.oneof?.localName,
});
const messageFacts = ({ typeName, fields, members, oneofs }: DescMessage) => ({
  typeName,
  fields: fields.map(fieldFacts),
  members: members.map(({ localName }) => localName),
  oneofs: oneofs.map(({ localName }) => localName),
});
const factsOf = ({ messages, enums }: DescFile) => ({
  messages: messages.map(messageFacts),
  enums: enums.map(({ typeName, values, sharedPrefix }) => ({
    typeName,
    sharedPrefix,
    values: values.map(({ name, localName, number }) => ({ name, localName, number })),
  })),
});

test('short descriptions define the same messages as the generated ones', () => {
  // A file without a short description is dropped here, so `read` is passed on only where
  // `description!` holds.
  const described = files.flatMap((file) => {
    const description = plainDescription(embedFileDesc(file.proto).base64());
    const read = () => describedFile(...description!, file.dependencies);
    return description ? [{ file, read: later(read) }] : [];
  });
  // At most one file may lack a short description. Without this check, the loop below would pass
  // even with nothing to compare.
  expect(described.length).toBeGreaterThan(files.length - 2);
  for (const { file, read } of described) expect(factsOf(read)).toEqual(factsOf(file));
});
