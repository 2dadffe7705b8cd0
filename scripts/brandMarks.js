const { readFileSync } = require('node:fs');

const MARK = /^simple-icons\/icons\/[\w-]+\.svg$/;

/**
 * Puts the drawing of a brand's mark in the place of its import: `import x from 'simple-icons/icons/x.svg'` gives the
 * data of the mark's one path, in a square of 24 by 24. A build so carries only the marks that it draws.
 */
module.exports = ({ types }) => ({
  visitor: {
    ImportDeclaration(path) {
      const { source, specifiers } = path.node;
      if (!MARK.test(source.value)) return;
      const [, data] = /<path d="([^"]+)"/.exec(readFileSync(require.resolve(source.value), 'utf8'));
      const { name } = specifiers[0].local;
      path.scope.removeBinding(name);
      const [constant] = path.replaceWithMultiple([
        types.variableDeclaration('const', [
          types.variableDeclarator(types.identifier(name), types.stringLiteral(data)),
        ]),
      ]);
      path.scope.registerDeclaration(constant);
    },
  },
});
