/** What every example has, or what can be read in it. */
const obvious = new Set(
  'aria-label children className defaultValue label onChange onClick placeholder readOnly style'.split(
    ' ',
  ),
);

function valueText(value: unknown): string {
  const isOption = typeof value === 'string' && /^[a-z][\w-]*$/.test(value);
  if (isOption || value === '') return `="${value}"`;
  return typeof value === 'number' || value === false ? `={${value}}` : '=…';
}

/** The properties of an element that make it what it is, as they stand in the code. */
export const propertiesText = (properties: object): string =>
  Object.entries(properties)
    .filter(([name, value]) => !obvious.has(name) && value !== undefined)
    .map(([name, value]) => (value === true ? name : name + valueText(value)))
    .join(' ');
