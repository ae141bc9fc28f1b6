/*
 * Checks arguments against the parts of a JSON schema that tell whether something is still
 * missing: required names, nested shapes and allOf. It isn't a full validation, so a wrong
 * primitive type passes. Objects and array elements are checked by recursion between two of the
 * functions.
 */
import { isRecord } from '#base/isRecord.ts';

type Arguments = Record<string, unknown>;

const neverBlank = new Set(['title', 'content', 'personName', 'person_name']);

function isFilled(name: string, value: unknown, schema: unknown): boolean {
  if (value === undefined || value === null) return false;
  if (typeof value === 'number') return Number.isFinite(value);
  if (typeof value !== 'string') return true;
  // Counts characters after trimming and not UTF-16 units, so " ab " has length 2 and fails a
  // minLength of 3.
  const length = [...value.trim()].length;
  if (length === 0 && neverBlank.has(name)) return false;
  return !isRecord(schema) || typeof schema.minLength !== 'number' || length >= schema.minLength;
}

function isOfShape(value: unknown, schema: Arguments): boolean {
  if (isRecord(value)) return argumentsSatisfySchema(value, schema);
  // Reached only if the value isn't an object.
  if (schema.type === 'object') return false;
  const { items } = schema;
  return (
    !Array.isArray(value) || !isRecord(items) || value.every((element) => isOfShape(element, items))
  );
}

/** Whether the arguments are complete, so that the tool can run. */
export function argumentsSatisfySchema(values: Arguments, schema?: Arguments): boolean {
  const properties = isRecord(schema?.properties) ? schema.properties : {};
  const required: unknown[] = Array.isArray(schema?.required) ? schema.required : [];
  const further: unknown[] = Array.isArray(schema?.allOf) ? schema.allOf : [];
  return (
    required.every(
      (name) => typeof name === 'string' && isFilled(name, values[name], properties[name]),
    ) &&
    Object.entries(properties).every(([name, property]) => {
      // An optional field that is null counts as absent.
      const value = values[name] ?? undefined;
      return value === undefined || !isRecord(property) || isOfShape(value, property);
    }) &&
    further.filter(isRecord).every((each) => argumentsSatisfySchema(values, each))
  );
}
