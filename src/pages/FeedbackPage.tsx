/*
 * Shows the shared not-built page under the feedback title.
 */
import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function FeedbackPage() {
  return <NotBuiltPage titleKey="feedback.title" />;
}
