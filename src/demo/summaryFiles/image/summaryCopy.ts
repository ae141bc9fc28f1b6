import { copyWholeList } from '#ui/list/copyWholeList.tsx';
import './summaryCopy.css';

/** A copied canvas is blank. That of a tree is drawn anew. */
function copyCanvases(source: Element, copy: Element): void {
  const canvases = source.querySelectorAll('canvas');
  copy.querySelectorAll('canvas').forEach((canvas, index) => {
    if (canvas.dataset.vlTreeCanvas !== undefined || !canvas.width || !canvas.height) return;
    canvas.getContext('2d')?.drawImage(canvases[index]!, 0, 0);
  });
}

const windowedLists = (element: Element) => element.querySelectorAll('[data-windowed-list]');

/** A long list holds only what is near the view. */
function completeLists(source: Element, copy: Element): void {
  const lists = [...windowedLists(source)];
  [...windowedLists(copy)].forEach((list, index) => {
    // What lies inside another one is complete with it.
    if (copy.contains(list)) list.replaceWith(copyWholeList(lists[index]!));
  });
}

function placeOf({ dataset }: HTMLElement): number {
  return dataset.sectionId === '__leading' ? -1 : Number(dataset.sectionIndex ?? 0);
}

/** Puts the sections of all columns below each other, in their order. */
function joinColumns(layout: Element): void {
  const [first] = layout.children;
  if (!first) return;
  const sections = [...layout.querySelectorAll<HTMLElement>(':scope > * > [data-section-id]')];
  first.append(...sections.sort((one, other) => placeOf(one) - placeOf(other)));
  layout.replaceChildren(first);
}

export interface SummaryCopy {
  copy: HTMLElement;
  /** What the picture is taken of: it holds the copy, and has room above and below. */
  sheet: HTMLElement;
  remove: () => void;
}

/** Puts a copy of a summary beside the page, unfolded, in one column, and without what one only clicks on. */
export function copySummary(source: HTMLElement, background: string): SummaryCopy {
  const copy = source.cloneNode(true) as HTMLElement;
  copyCanvases(source, copy);
  completeLists(source, copy);
  copy.classList.add('vl-summary-copy');
  copy.style.setProperty('background', background, 'important');
  for (const control of copy.querySelectorAll('[data-vl-export-hide], .vl-final-summary-toc'))
    control.remove();
  for (const folded of copy.querySelectorAll('.vl-final-summary-section-content[hidden]'))
    folded.removeAttribute('hidden');
  copy.querySelectorAll('.vl-final-summary-columns').forEach(joinColumns);

  const stage = document.createElement('div');
  stage.className = 'vl-summary-stage';
  stage.inert = true;
  const sheet = stage.appendChild(document.createElement('div'));
  // It holds the margins of what stands in it.
  sheet.style.display = 'flow-root';
  sheet.append(copy);
  document.body.append(stage);
  return { copy, sheet, remove: () => stage.remove() };
}
