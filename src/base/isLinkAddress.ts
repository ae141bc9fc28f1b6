/** Whether a link may lead to this address. Other schemes, such as "javascript:", could run code. */
export const isLinkAddress = (address: string): boolean => /^(https?|mailto|tel):/i.test(address);
