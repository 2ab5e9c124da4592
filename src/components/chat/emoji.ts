/** What the emoji panel of the chat offers. */
export const emojiCodes = [
  ...'😀😁😂🤣😃😄😅😆😉😊😋😎😍😘🥰🙂🤗🤩🤔😐😑🙄😏😣😥😮😪😫😴😌😛😜',
  ...'😒😓😔😕🙃😲🙁😖😞😟😤😢😭😨😩😬😰😱😳😵😡😷🤒🤧😇🥳🥺🤫🤭🧐🤓🙈',
  ...'👍👎👌👏🙏🤝💪👋👀🌹💖💔🎉🎁🧧💰🏠🏡🏢🔑🚇🚗📍📞📷📝⏰☕🍵🔥🌈💯',
].map((text) => ({ text }))
