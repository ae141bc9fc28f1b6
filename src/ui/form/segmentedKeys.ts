export interface Choice {
  value: string;
  disabled?: boolean;
}

const steps: Record<string, number> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

/** Returns the tab that a key selects, or undefined if the key doesn't move the selection. */
export function tabForKey<Tab extends Choice>(
  key: string,
  tabs: readonly Tab[],
  selected: string,
): Tab | undefined {
  const open = tabs.filter((tab) => !tab.disabled);
  if (key === 'Home') return open[0];
  if (key === 'End') return open.at(-1);
  const step = steps[key];
  if (step === undefined) return undefined;
  const position = Math.max(
    open.findIndex((tab) => tab.value === selected),
    0,
  );
  return open.at((position + step) % open.length);
}
