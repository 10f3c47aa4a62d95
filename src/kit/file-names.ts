/** In small letters, without the dot. */
export const extensionOf = (name: string) => /.\.(\w+)$/.exec(name)?.[1].toLowerCase() ?? ''
