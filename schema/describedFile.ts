import { createFileRegistry, type DescFile } from '@bufbuild/protobuf';
import { protoCamelCase } from '@bufbuild/protobuf/reflect';
import type { FileDescriptorProto } from '@bufbuild/protobuf/wkt';

/**
 * Messages or enums by name, with their members in declared order. A message within another has both names. An enum begins
 * with what the names of all its values begin with.
 */
export type Members = Record<string, string>;

/** Type, in upper case where there are several; name; number, unless it is the next; choice that it belongs to; message or enum. */
const fieldGrammar = /^(.)(\w+)(?:=(\d+))?(\?)?(?:@(\w+))?(?::(.+))?$/;

const wordsOf = (text: string) => (text ? text.split(' ') : []);

function messageOf(name: string, members: string, packageName: string) {
  const choices: string[] = [];
  let number = 0;
  const field = wordsOf(members).map((member) => {
    const [, letter, name, itsNumber, optional, choice, type] = fieldGrammar.exec(member)!;
    number = itsNumber ? Number(itsNumber) : number + 1;
    if (choice && !choices.includes(choice)) choices.push(choice);
    return {
      name,
      jsonName: protoCamelCase(name!),
      number,
      type: letter!.toLowerCase().charCodeAt(0) - 96,
      label: letter! < 'a' ? 3 : 1,
      typeName: type && (type.startsWith('.') ? type : `.${packageName}.${type}`),
      proto3Optional: optional !== undefined,
      oneofIndex: choice && choices.indexOf(choice),
    };
  });
  const oneofDecl = choices.map((choice) => ({ name: choice }));
  return { name, field, oneofDecl, nestedType: [] as object[], enumType: [], extension: [] };
}

function enumOf(name: string, members: string) {
  const [beginning, ...values] = members.split(' ');
  let number = -1;
  const value = values.map((member) => {
    const [rest, itsNumber] = member.split('=');
    number = itsNumber ? Number(itsNumber) : number + 1;
    return { name: `${beginning}${rest}`, number };
  });
  return { name, value };
}

/** What the generated files say of messages, from a text that is a third as long and is read without knowing how to. */
export function describedFile(
  name: string,
  packageName: string,
  messages: Members,
  enums: Members,
  imports: DescFile[] = [],
): DescFile {
  const messageType: ReturnType<typeof messageOf>[] = [];
  for (const [path, members] of Object.entries(messages)) {
    const [own, entry] = path.split('.');
    const message = messageOf(entry ?? own!, members, packageName);
    if (!entry) messageType.push(message);
    // Only the entries of maps stand within other messages.
    else messageType.at(-1)!.nestedType.push({ ...message, options: { mapEntry: true } });
  }
  const file = {
    $typeName: 'google.protobuf.FileDescriptorProto',
    name,
    package: packageName,
    syntax: 'proto3',
    dependency: imports.map(({ proto }) => proto.name),
    messageType,
    enumType: Object.entries(enums).map(([own, members]) => enumOf(own, members)),
    service: [],
    extension: [],
  };
  const find = (wanted: string) => imports.find(({ proto }) => proto.name === wanted);
  return createFileRegistry(file as unknown as FileDescriptorProto, find).getFile(name)!;
}

/** Reads a description when the first message of its kind comes, not when the page loads. */
export function later<Described extends object>(read: () => Described): Described {
  let described: Described | undefined;
  const find = () => (described ??= read());
  return new Proxy({} as Described, {
    get: (_, name) => Reflect.get(find(), name),
    has: (_, name) => name in find(),
  });
}
