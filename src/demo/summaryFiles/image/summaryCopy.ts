import './summaryCopy.css';

/** Copies the contents of canvases, because a cloned canvas is empty. `drawTrees` draws those of trees later. */
function copyCanvases(source: Element, copy: Element): void {
  const canvases = source.querySelectorAll('canvas');
  copy.querySelectorAll('canvas').forEach((canvas, index) => {
    if (canvas.dataset.vlTreeCanvas !== undefined || !canvas.width || !canvas.height) return;
    canvas.getContext('2d')?.drawImage(canvases[index]!, 0, 0);
  });
}

/** Returns the position of a section in the summary. The block with the intro comes first. */
const positionOf = ({ dataset }: HTMLElement): number =>
  dataset.sectionId === '__leading' ? -1 : Number(dataset.sectionIndex ?? 0);

/** Moves the sections of all columns into the first column, in their original order. */
function joinColumns(layout: Element): void {
  const [first] = layout.children;
  if (!first) return;
  const sections = [...layout.querySelectorAll<HTMLElement>(':scope > * > [data-section-id]')];
  first.append(...sections.sort((one, other) => positionOf(one) - positionOf(other)));
  layout.replaceChildren(first);
}

export interface SummaryCopy {
  copy: HTMLElement;
  /** The element that is exported. It contains the copy, and has room for a header and a footer. */
  sheet: HTMLElement;
  remove: () => void;
}

/** Adds an invisible copy of a summary to the page. The copy is expanded, has one column, and contains no controls. */
export function copySummary(source: HTMLElement, background: string): SummaryCopy {
  const copy = source.cloneNode(true) as HTMLElement;
  copyCanvases(source, copy);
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
  // Without this style, the margins of the first and last child would lie outside the sheet.
  sheet.style.display = 'flow-root';
  sheet.append(copy);
  document.body.append(stage);
  return { copy, sheet, remove: () => stage.remove() };
}
