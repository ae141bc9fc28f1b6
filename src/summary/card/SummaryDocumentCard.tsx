/*
 * Renders a summary document as a plain grid of sections, each with its title and its lines of
 * text. The card leaves the differences between kinds of section to linesOf, which reduces each
 * one to strings. Without a document, the grid is empty.
 */
import '#unbuilt.ts';
import type { ReactNode } from 'react';
import type { SummaryDocument, SummarySection, SummaryTask } from '../model/records.ts';

interface SummaryDocumentCardProps {
  document?: SummaryDocument;
  /** The short summary of the moment. */
  summary?: string;
  momentTitle?: string;
  /** Comes before the first section. */
  leadingSection?: ReactNode;
  layout?: 'columns' | 'single';
  animateEntrance?: boolean;
  maxColumns?: number;
  onTaskStatusChange?: (sectionId: string, taskId: string, status: SummaryTask['status']) => void;
}

/**
 * The kind decides which field holds the text, and checking it narrows the type for the access. A
 * kind not named here gives no lines, so only its title appears.
 */
function linesOf(section: SummarySection): string[] {
  if (section.kind === 'full_content') return [section.content];
  if (section.kind === 'decisions') return section.decisions.map(({ title }) => title);
  if (section.kind === 'risks_issues') return section.items.map(({ title }) => title);
  // A task becomes one line with its assignee: "Send minutes" for "Ada" reads "Send minutes ·
  // Ada".
  if (section.kind === 'todo')
    return section.tasks.map(({ content, assignee }) => [content, assignee].join(' · '));
  return [];
}

/** A summary to read. */
export const SummaryDocumentCard = ({ document }: SummaryDocumentCardProps) => (
  <div className="grid gap-4">
    {document?.sections.map((section) => (
      <section key={section.id}>
        <h4 className="font-semibold">{section.title}</h4>
        {linesOf(section).map((line) => (
          <p key={line}>{line}</p>
        ))}
      </section>
    ))}
  </div>
);
