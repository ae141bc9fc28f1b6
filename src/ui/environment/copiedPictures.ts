/** The pictures that were copied for themselves. A spreadsheet copies one of its cells, too, beside their words. */
export function copiedPictures(copied: DataTransfer): File[] {
  const pictures = [...copied.files].filter(({ type }) => type.startsWith('image/'));
  if (pictures.length === 0) return [];
  const { body } = new DOMParser().parseFromString(copied.getData('text/html'), 'text/html');
  return body.textContent.trim() === '' ? pictures : [];
}
