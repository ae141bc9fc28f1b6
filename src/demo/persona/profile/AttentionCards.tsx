import type { ReactNode } from 'react';
import type { IconComponent } from '#ui/icons/icons.ts';

interface AttentionCardsProps {
  icon: IconComponent;
  title: string;
  /** A short note beside the title. */
  chip?: string;
  topics: ReactNode;
  cloudId?: string;
  cloudTitle: string;
  /** The keywords. */
  children: ReactNode;
}

/** Shows a card with topics, and a card with the keywords of these topics. */
export const AttentionCards = ({
  icon: Icon,
  title,
  chip,
  topics,
  cloudId,
  cloudTitle,
  children,
}: AttentionCardsProps) => (
  <div lang="zh-CN" className="grid gap-4 md:grid-cols-2">
    <section className="vl-card grid grid-cols-1 content-start gap-3 p-4">
      <h2 className="flex items-center gap-2 font-semibold">
        <Icon size={18} />
        {title}
        {chip && <span className="ml-auto text-xs font-normal text-muted">{chip}</span>}
      </h2>
      {topics}
    </section>
    <section id={cloudId} className="vl-card grid grid-cols-1 content-start gap-3 p-4">
      <h2 className="font-semibold">{cloudTitle}</h2>
      {children}
    </section>
  </div>
);
