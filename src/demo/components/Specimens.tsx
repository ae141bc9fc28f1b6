import { useState, type ReactElement, type ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';

/** Properties that are left out of the captions. */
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

/** Returns the properties of an element as they are written in JSX, without the obvious ones. */
const propertiesText = (properties: object): string =>
  Object.entries(properties)
    .filter(([name, value]) => !obvious.has(name) && value !== undefined)
    .map(([name, value]) => (value === true ? name : name + valueText(value)))
    .join(' ');

interface SpecimensProps {
  /** The name of the component in the code. */
  name: string;
  /** The minimum width of an example. If undefined, each example is as wide as its content. */
  column?: string;
  children: ReactNode;
}

/** Shows one component in several states. */
export function Specimens({ name, column, children }: SpecimensProps) {
  return (
    <section aria-label={name} className="grid min-w-0 grid-cols-1 gap-4 border-t border-line pt-4">
      <h3 className="font-mono text-sm font-medium wrap-anywhere">{name}</h3>
      <div
        className={cn('items-start gap-6', column ? 'grid' : 'flex flex-wrap')}
        style={
          column
            ? { gridTemplateColumns: `repeat(auto-fill, minmax(min(100%, ${column}), 1fr))` }
            : undefined
        }
      >
        {children}
      </div>
    </section>
  );
}

/** Shows one state of a component, above the properties that cause this state. */
export function Example({ children }: { children: ReactElement<object> }) {
  return (
    <figure className="flex min-w-0 flex-col gap-2">
      <div className="flex min-h-9 items-center [&>*]:min-w-0">{children}</div>
      <figcaption className="font-mono text-xs wrap-anywhere text-faint">
        {propertiesText(children.props)}
      </figcaption>
    </figure>
  );
}

interface InteractiveProps<Value> {
  initial: Value;
  /** Whether the properties are shown below the component. */
  captioned?: boolean;
  children: (value: Value, change: (value: Value) => void) => ReactElement<object>;
}

/** Shows a component whose value the visitor can change. */
export function Interactive<Value>({
  initial,
  captioned = false,
  children,
}: InteractiveProps<Value>) {
  const [value, change] = useState(initial);
  const content = children(value, change);
  return captioned ? <Example>{content}</Example> : content;
}
