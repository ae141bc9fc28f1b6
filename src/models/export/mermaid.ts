/*
 * Writes flowcharts and mind maps as Mermaid code, both in its flowchart syntax. Boxes get
 * generated names such as `n0`, so that characters in the original ids or titles can't break the
 * syntax, and texts go through `label`.
 */
import type { FlowchartNodeItem, MindmapItem, SummarySection } from '#models/summary/records.ts';

/**
 * A sign becomes its decimal code, such as `#34;` for a quotation mark. One pass replaces them
 * all, so the `#` of a new code isn't escaped again. Line breaks come second, or the `<` of
 * `<br/>` would be escaped too.
 */
const label = (text: string): string =>
  `"${text
    .replace(/[#"&<>`\\]/g, (sign) => `#${sign.codePointAt(0)};`)
    .replace(/\r?\n/g, '<br/>')}"`;

/**
 * Types that aren't listed get square brackets.
 */
const sides: Partial<Record<FlowchartNodeItem['type'], [string, string]>> = {
  decision: ['{', '}'],
  start: ['([', '])'],
  end: ['([', '])'],
};

export function flowchartMermaid({ nodes, edges }: SummarySection<'flowchart'>): string {
  const ids = new Map(nodes.map(({ id }, index) => [id, `n${index}`]));
  const boxes = nodes.map(({ title, content, type }, index) => {
    const [open, close] = sides[type] ?? ['[', ']'];
    const text = [title, content].filter(Boolean).join('\n');
    return `  n${index}${open}${label(text)}${close}`;
  });
  const arrows = edges.flatMap((edge) => {
    const [from, to] = [ids.get(edge.from), ids.get(edge.to)];
    // Drops an edge to an unknown node, which would otherwise point to a box called "undefined".
    if (!from || !to) return [];
    return `  ${from} -->${edge.label ? `|${label(edge.label)}|` : ''} ${to}`;
  });
  return ['flowchart TD', ...boxes, ...arrows].join('\n');
}

/** Returns the Mermaid code of a mind map. The description of a node becomes a separate box below the node. */
export function mindmapMermaid(root: MindmapItem): string {
  const lines = ['flowchart TB'];
  let count = 0;
  function addBox(text: string, parent?: string): string {
    const id = `n${count++}`;
    lines.push(`  ${id}[${label(text)}]`);
    if (parent) lines.push(`  ${parent} --- ${id}`);
    return id;
  }
  function addNode({ title, content, children }: MindmapItem, parent?: string): void {
    // A root with a description and one child gives `n0` for the title, `n1` for the description
    // and `n2` for the child, both joined to `n0`.
    const id = addBox(title, parent);
    if (content) addBox(content, id);
    for (const child of children) addNode(child, id);
  }
  addNode(root);
  return lines.join('\n');
}
