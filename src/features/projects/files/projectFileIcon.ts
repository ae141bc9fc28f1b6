/*
 * Chooses the icon for a file or folder from its path.
 */
import {
  FileCodeIcon,
  FileIcon,
  FileImageIcon,
  FileSpreadsheetIcon,
  FileTextIcon,
  FolderIcon,
  type IconComponent,
} from '#ui/icons/icons.ts';

/**
 * The patterns match only at the end of the path and ignore case, so `notes.md.CSV` gets the
 * spreadsheet icon.
 */
const iconsByExtension: [IconComponent, RegExp][] = [
  [FileTextIcon, /\.(md|markdown|mdx|txt|rtf|docx?|pages|pdf)$/i],
  [FileSpreadsheetIcon, /\.(xlsx?|csv|tsv|numbers)$/i],
  [FileImageIcon, /\.(png|jpe?g|gif|webp|svg|heic|bmp)$/i],
  [FileCodeIcon, /\.([jt]sx?|json|ya?ml|toml|py|go|rs|java|kt|swift|rb|sh|css|html|sql)$/i],
];

export function projectFileIcon(path: string, isDir: boolean): IconComponent {
  // Checked before the extension, because a folder can have a name like `site.html`.
  if (isDir) return FolderIcon;
  return iconsByExtension.find(([, extensions]) => extensions.test(path))?.[0] ?? FileIcon;
}
