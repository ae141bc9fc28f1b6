/*
 * Shows the shared not-built page under the download title.
 */
import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function DownloadPage() {
  return <NotBuiltPage titleKey="download.title" />;
}
