import type { JsonObject, JsonValue } from '@bufbuild/protobuf';
import { asText } from '#base/asText.ts';

const quoted = (argument: JsonValue): string => {
  const text = typeof argument === 'string' ? argument : JSON.stringify(argument);
  return /^$|[\s"']/.test(text) ? JSON.stringify(text) : text;
};

/** Returns the command line for running the script, as a terminal would show it. */
export const scriptCommand = ({ interpreter, script_path, args }: JsonObject): string =>
  [asText(interpreter), asText(script_path), ...(Array.isArray(args) ? args.map(quoted) : [])]
    .filter(Boolean)
    .join(' ');
