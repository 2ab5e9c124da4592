export const photoExtensions = ['.jpg', '.jpeg', '.png', '.gif', '.svg']
