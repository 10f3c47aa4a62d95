/** Whether HTML has an element of this name. */
export const isElementName = (name: string) =>
  !(document.createElement(name) instanceof HTMLUnknownElement)
