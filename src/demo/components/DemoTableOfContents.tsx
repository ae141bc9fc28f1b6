/*
 * Renders the navigation list from demoSections, with one nested level for children. The active id
 * comes from one hook and goes to a second one, and it also decides which link is marked.
 */
import { demoSections } from './sections.ts';
import { useActiveSectionId } from './useActiveSectionId.ts';
import { useSectionHashSync } from './useSectionHashSync.ts';

/**
 * The aria-[current] and data-trail variants match when the attribute exists, whatever its value,
 * so inactive links must not carry it at all.
 */
const link =
  'block rounded-sm px-2 py-1.5 text-muted pointer-coarse:py-3 transition-colors hover:bg-surface hover:text-ink focus-visible:-outline-offset-2 aria-[current]:bg-accent-soft aria-[current]:font-medium aria-[current]:text-ink data-trail:text-ink';

/** Links to the sections of this page. */
export function DemoTableOfContents() {
  const active = useActiveSectionId();
  useSectionHashSync(active);
  // Returns undefined rather than false, so that React leaves the attribute out.
  const currentIf = (id: string) => (id === active ? 'location' : undefined);

  // When a child is active, it gets aria-current and its parent gets only data-trail: darker text
  // without the accent background. Below the lg breakpoint, display: contents dissolves the nested
  // lists, so parents and children wrap together.
  return (
    <nav aria-label="组件目录" lang="zh-CN" className="max-lg:-mx-2">
      <h2 className="mb-2 px-2 text-xs font-medium text-faint">目录</h2>
      <ol className="flex flex-wrap lg:block">
        {demoSections.map(({ id, label, children = [] }) => (
          <li key={id} className="max-lg:contents">
            <a
              href={`#${id}`}
              className={link}
              aria-current={currentIf(id)}
              data-trail={children.some((child) => child.id === active) ? '' : undefined}
            >
              {label}
            </a>
            {children.length > 0 && (
              <ol className="max-lg:contents lg:pl-3">
                {children.map((child) => (
                  <li key={child.id}>
                    <a href={`#${child.id}`} className={link} aria-current={currentIf(child.id)}>
                      {child.label}
                    </a>
                  </li>
                ))}
              </ol>
            )}
          </li>
        ))}
      </ol>
    </nav>
  );
}
